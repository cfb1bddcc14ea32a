#include "game/screens/base/ScreenMotion.h"

#include "engine/core/LerpModes.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentTexture.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr float ContentsWay = 16; // how far contents slide when they leave, in units of the layout
constexpr float BarWay = -56;

// Pieces arrive in turn, from the upper left to the lower right: the first cards 0.04 s apart, the others faster.
constexpr float FirstScale = 0.9f;
constexpr float SecondsUntilLast = 0.12f;
constexpr float SecondsUntilRoom = 0.5f * ScreenMotion::SecondsIn; // for a popup's room to cover what is behind it
constexpr float SecondsUntilContents = 0.03f; // of a popup: they begin to show when its room is nearly there

constexpr float SecondsUntilDark = 0.05f;   // behind a popup's shade
constexpr float SecondsUntilCovered = 0.3f; // by a popup that fills the screen
constexpr float SecondsUntilOpaque = 0.1f;  // for each piece

constexpr float LongestStep = 0.02f; // frames are long while pictures are loaded, and would skip most of the way
constexpr int FramesToLayOut = 2;    // after these, all pages of lists are in their places

float GetShare(float time, float whole) { return std::clamp(time / whole, 0.0f, 1.0f); }

int ArrivalCurve()
{
    static const int curve = LerpModes::FromName("EaseOutBack");
    return curve;
}

int LeavingCurve()
{
    static const int curve = LerpModes::FromName("EaseInCubic");
    return curve;
}

bool IsAsWideAsFrame(const Component& part)
{
    const auto* frame = GameCore::Cast<ComponentVisual>(part.GetParent());
    const auto* area = GameCore::Cast<ComponentVisual>(&part);
    return frame && area && area->width >= frame->width;
}

bool IsScenery(const Component& part)
{
    const bool isFlat = GameCore::Cast<ComponentTexture>(&part) || GameCore::Cast<ComponentQuad>(&part);
    return isFlat && !part.GetFirstChild() && IsAsWideAsFrame(part);
}

bool IsOfRoom(const Component& part)
{
    constexpr std::string_view Names[] = {"room", "event_back", "skirting"};
    return IsScenery(part) || std::find(std::begin(Names), std::end(Names), part.GetName().View()) != std::end(Names);
}

// Beside the frame with the contents
bool IsRoom(const ComponentVisual& child) { return child.GetDock() == UIDock::Fill || !child.GetFirstChild(); }

template <typename Question>
void SetSpeedOfChildren(const Component& layout, float speed, const Question& question)
{
    for (Component* child = layout.GetFirstChild(); child; child = child->GetNextSibling())
        if (const auto* visual = GameCore::Cast<ComponentVisual>(child); visual && question(*visual))
            child->SetAnimationSpeed(speed);
}

void Fade(ComponentVisual& part, float shown)
{
    const Colour own = part.colour.GetLiveValue();
    part.colour.SetFrameOverride(
        Colour::FromBytes(own.Red(), own.Green(), own.Blue(), uint8_t(float(own.Alpha()) * shown)));
}

// A room with all that stands in it, as in the main menu
bool IsWholeScene(const Component& piece)
{
    const auto* frame = GameCore::Cast<ComponentVisual>(piece.GetParent());
    return frame && frame->GetDock() == UIDock::FillKeepAspect && IsAsWideAsFrame(piece);
}

// Later screens are drawn over earlier ones.
bool IsDrawnOver(const Component& screen, const Component& other)
{
    const Component* next = other.GetNextSibling();
    while (next && next != &screen)
        next = next->GetNextSibling();
    return next;
}

// A row of buttons, or a page of a list with a list of its own
bool IsRow(const Component& part)
{
    bool hasPieces = false;
    for (Component* child = part.GetFirstChild(); child; child = child->GetNextSibling())
        if (GameCore::Cast<ComponentButton>(child) || GameCore::Cast<ComponentSwipie>(child))
            hasPieces = true;
        else if (GameCore::Cast<ComponentVisual>(child))
            return false;
    return hasPieces && !GameCore::Cast<ComponentButton>(&part);
}

// Lists are pieces, too, because of their scrollbars.
template <typename Action>
void ForEachPiece(ComponentVisual& part, const Action& action)
{
    auto* list = GameCore::Cast<ComponentSwipie>(&part);
    if (list || !IsRow(part))
        action(part);
    if (list)
        for (int page = 0; page < list->GetPageCount(); ++page)
            ForEachPiece(*list->GetPage(page), action);
    else if (IsRow(part))
        for (Component* child = part.GetFirstChild(); child; child = child->GetNextSibling())
            if (auto* piece = GameCore::Cast<ComponentVisual>(child))
                ForEachPiece(*piece, action);
}

// Scenes come first and don't grow: their edges would be seen in the window. Lists only bring their scrollbars.
bool HasTurn(const ComponentVisual& piece) { return !IsWholeScene(piece) && !GameCore::Cast<ComponentSwipie>(&piece); }

// Seconds after a piece in the upper left corner
float GetTurn(const ComponentVisual& piece)
{
    const Rectangle place = piece.GetScreenRect();
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    const float way = 0.75f * GetShare(place.left, screen.x) + 0.25f * GetShare(place.top, screen.y);
    return SecondsUntilLast * way * (2 - way);
}

// Around its centre, wherever its own origin is
void Grow(ComponentVisual& piece, float scale)
{
    const Vector3 own = piece.scale.GetLiveValue();
    const Vector2 centre = Vector2{piece.width, piece.height} / 2 - piece.GetOriginOffset();
    piece.scale.SetFrameOverride({own.x * scale, own.y * scale, own.z});
    piece.position.SetFrameOverride(piece.position.GetLiveValue() +
                                    Vector3{centre.x * own.x * (1 - scale), centre.y * own.y * (1 - scale), 0});
}

void PopUp(ComponentVisual& piece, float time, float shown)
{
    Fade(piece, GetShare(time, SecondsUntilOpaque) * shown);
    const float grown = LerpModes::Apply(ArrivalCurve(), GetShare(time, ScreenMotion::SecondsIn));
    Grow(piece, std::lerp(FirstScale, 1.0f, grown));
}
}

void ScreenMotion::ComeIn(Component& moved, Subject newSubject, float newDelay, ScreenMotion* formerCanvas)
{
    isRoomFading = formerCanvas && IsDrawnOver(moved, *formerCanvas->layout.Get());
    if (formerCanvas)
        formerCanvas->isRoomFading = !isRoomFading;
    Start(moved, newSubject, false, newDelay);
}

void ScreenMotion::GoOut(Component& moved, Subject newSubject)
{
    const bool isComing = layout.Get() == &moved && !isOut;
    roomShown = isComing ? GetRoomAlpha() : 1;
    arrival.reset();
    if (isComing && !isCovered && subject != Subject::Bar)
        arrival = frames > FramesToLayOut ? time - delay - contentsDelay + firstTurn : -SecondsIn;
    isRoomFading = false;
    Start(moved, newSubject, true, 0);
}

void ScreenMotion::WaitForCover(float popupDelay, bool isSeenThrough)
{
    const bool areContentsHidden = time < delay || frames <= FramesToLayOut;
    if (!layout.Get() || isOut || !areContentsHidden)
        return;
    contentsDelay = time - delay + popupDelay + (isSeenThrough ? SecondsUntilDark : SecondsUntilCovered);
    isCovered = true;
}

void ScreenMotion::StayUntilCovered(const Component& popup)
{
    if (!IsLeaving() || !IsDrawnOver(popup, *layout.Get()))
        return;
    delay = time + SecondsUntilRoom;
    SetAnimationSpeed(0);
}

void ScreenMotion::StayDark()
{
    if (!IsLeaving() || subject != Subject::Paper)
        return;
    delay = time + SecondsOut;
    SetSpeedOfChildren(*layout.Get(), 0, IsRoom);
}

void ScreenMotion::Start(Component& moved, Subject newSubject, bool isWayOut, float newDelay)
{
    layout = &moved;
    subject = newSubject;
    isOut = isWayOut;
    isOver = false;
    isCovered = false;
    delay = newDelay;
    contentsDelay = subject == Subject::Popup ? SecondsUntilContents : subject == Subject::Run ? SecondsOut : 0;
    time = 0;
    frames = 0;
    // The shade of a popup that leaves waits for the next frame, in which that of the following one begins to darken.
    // Otherwise everything behind them would get brighter, above all while a frame is long because of new pictures.
    const bool waits = delay > 0 || (isOut && subject == Subject::Paper);
    SetAnimationSpeed(waits ? 0.0f : 1.0f);
    Show();
}

void ScreenMotion::SetAnimationSpeed(float speed)
{
    if (subject != Subject::Paper)
        return layout.Get()->SetAnimationSpeed(speed);
    SetSpeedOfChildren(*layout.Get(), speed, [this](const ComponentVisual& child) { return isOut || !IsRoom(child); });
    if (!isOut)
        SetSpeedOfChildren(*layout.Get(), 1, IsRoom); // the shade comes without waiting
}

float ScreenMotion::GetSecondsUntilNext() const
{
    constexpr float SecondsTogether = 0.05f; // the one is nearly gone, and the other hardly there
    return IsLeaving() ? std::max(SecondsUntilEmpty - SecondsTogether - time, 0.0f) : 0;
}

bool ScreenMotion::Update(float seconds)
{
    Component* moved = layout.Get();
    if (!moved)
        return false;
    if (isOver && !moved->IsEnabled())
    {
        layout = {};
        return false;
    }
    time += std::min(seconds, LongestStep);
    ++frames;
    if (time >= delay)
        SetAnimationSpeed(1);
    const float end = delay + (isOut ? SecondsOut : SecondsIn);
    const float turns = subject == Subject::Bar ? 0 : contentsDelay + SecondsUntilLast;
    if (!isOut && time >= end + turns)
        layout = {};
    else
        Show();
    if (subject == Subject::Bar && !isOut)
        return time >= end;
    const bool hasEnded = time >= end && !std::exchange(isOver, true); // the last pieces may still be on their way
    return hasEnded && subject != Subject::Paper;                      // its layout reports the end
}

void ScreenMotion::Show()
{
    if (isOut && (subject == Subject::Run || subject == Subject::Paper))
        return; // a run's display stays as it is, and a paper's layout moves it
    if (!isOut && frames == FramesToLayOut + 1)
        firstTurn = FindFirstTurn();
    ForEachPart([this](ComponentVisual& part, bool isOfRoom) { ShowPart(part, isOfRoom); });
}

template <typename Action>
void ScreenMotion::ForEachPart(const Action& action) const
{
    for (Component* child = layout.Get()->GetFirstChild(); child; child = child->GetNextSibling())
    {
        auto* visual = GameCore::Cast<ComponentVisual>(child);
        if (!visual)
            continue;
        if (subject != Subject::Bar && IsRoom(*visual))
            action(*visual, true);
        else
            for (Component* part = child->GetFirstChild(); part; part = part->GetNextSibling())
                if (auto* visualPart = GameCore::Cast<ComponentVisual>(part))
                    action(*visualPart, IsOfRoom(*part));
    }
}

// Whichever piece comes first doesn't wait, so that the room is never empty.
float ScreenMotion::FindFirstTurn() const
{
    float first = SecondsUntilLast;
    const auto take = [&first](const ComponentVisual& piece)
    {
        if (piece.IsShown() && HasTurn(piece))
            first = std::min(first, GetTurn(piece));
    };
    ForEachPart(
        [&take](ComponentVisual& part, bool isOfRoom)
        {
            if (!isOfRoom && part.IsShown())
                ForEachPiece(part, take);
        });
    return first;
}

// The room stays where it is, and its contents change.
void ScreenMotion::ShowPart(ComponentVisual& part, bool isOfRoom) const
{
    if (isOfRoom) // its layers fade together, so a room that leaves would stay nearly whole until the end
        Fade(part, isOut ? 1 - std::sqrt(1 - GetRoomAlpha()) : GetRoomAlpha());
    else if (subject == Subject::Paper)
        Fade(part, GetShare(time - delay, SecondsUntilOpaque));
    else if (isOut && arrival) // the player has left before all had come
        ShowPieces(part, *arrival, GetContentsAlpha());
    else if (isOut || subject == Subject::Bar)
    {
        Fade(part, GetContentsAlpha());
        const float away = isOut ? LerpModes::Apply(LeavingCurve(), GetProgress())
                                 : 1 - LerpModes::Apply(ArrivalCurve(), GetProgress());
        part.position.SetFrameOverride(part.position.GetLiveValue() +
                                       Vector3{0, (subject == Subject::Bar ? BarWay : ContentsWay) * away, 0});
    }
    else if (frames <= FramesToLayOut)
        Fade(part, 0); // the turn of each piece depends on its place
    else
        ShowPieces(part, time - delay - contentsDelay + firstTurn, 1);
}

// Time counts from the turn of a piece in the upper left corner.
void ScreenMotion::ShowPieces(ComponentVisual& part, float sinceFirst, float shown) const
{
    ForEachPiece(part,
                 [&](ComponentVisual& piece)
                 {
                     if (HasTurn(piece) && !isCovered)
                         PopUp(piece, sinceFirst - GetTurn(piece), shown);
                     else
                         Fade(piece, GetShare(sinceFirst - firstTurn, SecondsUntilOpaque) * shown);
                 });
}

float ScreenMotion::GetProgress() const { return GetShare(time - delay, isOut ? SecondsOut : SecondsIn); }

// The room of a popup appears before its contents and leaves after them. That of a canvas turns into the next one while
// both are nearly empty. So two screens hardly mix, and a bright room doesn't flash up.
float ScreenMotion::GetRoomAlpha() const
{
    constexpr float SecondsUntilFading = SecondsUntilEmpty / 2;
    if (subject == Subject::Popup)
        return isOut ? roomShown * (1 - Ramp(0.5f, 1)) : Ramp(0, SecondsUntilRoom / SecondsIn);
    if (subject == Subject::Run)
        return std::min(time / SecondsOut, 1.0f); // together with a question that the player has just answered
    if (!isRoomFading)                            // as behind papers, whose shade has its own animation
        return isOut ? roomShown : 1;
    static const int curve = LerpModes::FromName("EaseInOutSine");
    const float faded =
        LerpModes::Apply(curve, GetShare(std::max(time - SecondsUntilFading, 0.0f), SecondsOut - SecondsUntilFading));
    return isOut ? roomShown * (1 - faded) : faded;
}

float ScreenMotion::GetContentsAlpha() const
{
    if (isOut)
        return 1 - std::pow(Ramp(0, SecondsUntilEmpty / SecondsOut), 1.5f); // so that the screen is hardly ever empty
    return GetShare(time - delay, SecondsUntilOpaque);
}

float ScreenMotion::Ramp(float from, float to) const
{
    return std::clamp((GetProgress() - from) / (to - from), 0.0f, 1.0f);
}
}
