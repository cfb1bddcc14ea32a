/*
 * Lets up to eight pieces fly from a place on the screen to a purse and counts its value up as
 * they land. Start sets the values and the clock, and Update advances the clock, works out how
 * many pieces have arrived and places each one. Positions follow from the time alone, so End can
 * finish a flight with one long step.
 */
#include "game/screens/menu/PurseFlight.h"

#include "engine/core/Format.h"
#include "engine/ui/components/ComponentTexture.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/ScreenFlow.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr int MaxPieces = 8;
constexpr float Gap = 0.05f;    // seconds between two pieces
constexpr float Burst = 0.18f;  // seconds in which they spread out first
constexpr float Flight = 0.42f; // seconds, including the burst
constexpr float Growth = 0.08f; // seconds until they have their first size
constexpr float FirstSize = 1.5f;
constexpr float Rise = 40; // where nothing takes them up, they rise and fade

// Each piece is turned by 2.4 radians from the one before, so neighbours go different ways. The
// distance cycles through 34, 40 and 46, with the height squeezed to 0.7: piece 1 gets about
// (-29.5, 18.9).
Vector2 GetSpread(int piece)
{
    const float angle = 2.4f * float(piece);
    return Vector2{std::cos(angle), std::sin(angle) * 0.7f} * (34 + 6 * float(piece % 3));
}
}

PurseFlight::PurseFlight(const char* purse, const char* door, int firstPiece)
    : purse(purse), door(door), firstPiece(firstPiece)
{
}

void PurseFlight::Start(int from, int to, Vector2 place)
{
    source = place;
    start = from;
    end = to;
    // A gain of 3 sends 3 pieces, one of 500 sends 8. The lower bound of 1 keeps GetShownValue
    // from dividing by zero if the value hasn't grown.
    pieces = std::clamp(to - from, 1, MaxPieces);
    arrived = 0;
    // With no landing while a popup leaves, the clock starts past the end, so the first Update
    // counts everything and shows no piece.
    time = FindLanding() || !Screens().IsPopupLeaving() ? 0 : Longest;
    isUnderWay = true;
}

void PurseFlight::Update(float seconds)
{
    if (!isUnderWay)
        return;
    time += seconds;
    // The first piece lands at 0.42 s and another every 0.05 s, so 3 have arrived at 0.53 s. The
    // extra one waits for Flight because the cast cuts towards zero and would count it too early.
    const int now = std::clamp(int((time - Flight) / Gap) + (time >= Flight ? 1 : 0), 0, pieces);
    // Pieces that land in the same update share one sound.
    if (std::exchange(arrived, now) < now)
        GameSoundManager::GetInstance()->PlaySound("purse");
    for (int piece = 0; piece < pieces; ++piece)
        ShowPiece(piece);
    isUnderWay = arrived < pieces;
}

// With 3 of 8 pieces landed between 100 and 200 this gives 137; the last one gives exactly the end
// value.
int PurseFlight::GetShownValue() const { return start + int(int64_t(end - start) * arrived / pieces); }

ComponentVisual* PurseFlight::FindLanding() const
{
    const std::pair<ScreenId, AsciiString> places[] = {{BarMain, Format("{0}.purse_icon", purse)}, {CanvasMain, door}};
    for (const auto& [screen, name] : places)
        if (auto* place = GameCore::Cast<ComponentVisual>(ScreenFlow::GetInstance().FindElement(screen, name));
            place && place->IsShown())
            return place;
    return nullptr;
}

void PurseFlight::ShowPiece(int piece) const
{
    const float own = time - Gap * float(piece);
    ScreenFlow& flow = ScreenFlow::GetInstance();
    flow.Change(BarEffects, Format("flight_{0}", firstPiece + piece),
                [=, this, &flow](Component& element)
                {
                    auto* shown = GameCore::Cast<ComponentTexture>(&element);
                    const auto* icon =
                        GameCore::Cast<ComponentTexture>(flow.FindElement(BarMain, Format("{0}.purse_icon", purse)));
                    ComponentVisual* landing = FindLanding();
                    if (!shown || !icon || !shown->GetUIParent())
                        return;
                    const bool wasVisible = shown->visible;
                    shown->visible = own > 0 && own < Flight;
                    // A piece that was never visible makes nothing hop.
                    if (wasVisible && !shown->visible && landing)
                        landing->PlayAnimation("hop");
                    if (!shown->visible)
                        return;
                    const Component& parent = *shown->GetUIParent();
                    const Vector2 spread =
                        parent.ScreenToLocal(source) + GetSpread(firstPiece + piece) * std::min(own / Burst, 1.0f);
                    const Vector2 aim =
                        landing ? parent.ScreenToLocal(landing->GetScreenRect().Centre()) : spread - Vector2{0, Rise};
                    const float part = std::clamp((own - Burst) / (Flight - Burst), 0.0f, 1.0f);
                    // Squaring lets it start slowly and speed up: halfway through the time after
                    // the burst, it has gone a quarter of the way.
                    const Vector2 place = spread + (aim - spread) * (part * part);
                    shown->texture = *icon->texture;
                    shown->textureAtlas = *icon->textureAtlas;
                    shown->colour = Colour::FromBytes(255, 255, 255, uint8_t(landing ? 255 : 255 * (1 - part)));
                    shown->position = Vector3{place.x, place.y, 0};
                    const float size = (FirstSize + (1 - FirstSize) * part) * std::min(own / Growth, 1.0f);
                    shown->scale = Vector3{size, size, 1};
                });
}
}
