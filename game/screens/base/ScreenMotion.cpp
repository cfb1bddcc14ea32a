#include "game/screens/base/ScreenMotion.h"

#include "engine/core/LerpModes.h"
#include "engine/ui/components/ComponentVisual.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr float ContentsWay = 16; // how far contents slide, in units of the layout
constexpr float BarWay = -56;

bool IsOfRoom(const Component& part)
{
    constexpr std::string_view Names[] = {"room", "event_back", "skirting"};
    return std::find(std::begin(Names), std::end(Names), part.GetName().View()) != std::end(Names);
}
}

void ScreenMotion::ComeIn(Component& moved, Subject newSubject, float newDelay)
{
    Start(moved, newSubject, false, newDelay);
}

void ScreenMotion::GoOut(Component& moved, Subject newSubject) { Start(moved, newSubject, true, 0); }

void ScreenMotion::Start(Component& moved, Subject newSubject, bool isWayOut, float newDelay)
{
    layout = &moved;
    subject = newSubject;
    isOut = isWayOut;
    isOver = false;
    delay = newDelay;
    time = 0;
    moved.SetAnimationSpeed(delay > 0 ? 0.0f : 1.0f);
    Show();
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
    time += seconds;
    if (time >= delay)
        moved->SetAnimationSpeed(1);
    const bool hasEnded = time >= delay + (isOut ? SecondsOut : SecondsIn);
    if (hasEnded && !isOut)
    {
        layout = {};
        return true;
    }
    Show();
    return hasEnded && !std::exchange(isOver, true);
}

void ScreenMotion::Show()
{
    for (Component* child = layout.Get()->GetFirstChild(); child; child = child->GetNextSibling())
    {
        auto* visual = GameCore::Cast<ComponentVisual>(child);
        if (!visual)
            continue;
        if (subject != Subject::Bar && (visual->GetDock() == UIDock::Fill || !child->GetFirstChild()))
            ShowPart(*visual, true);
        else
            for (Component* part = child->GetFirstChild(); part; part = part->GetNextSibling())
                if (auto* visualPart = GameCore::Cast<ComponentVisual>(part))
                    ShowPart(*visualPart, IsOfRoom(*part));
    }
}

// The room stays where it is, and its contents change.
void ScreenMotion::ShowPart(ComponentVisual& part, bool isOfRoom) const
{
    static const int ArrivalCurve = LerpModes::FromName("EaseOutBack");
    static const int LeavingCurve = LerpModes::FromName("EaseInCubic");

    const Colour own = part.colour.GetLiveValue();
    const float shown = isOfRoom ? GetRoomAlpha() : GetContentsAlpha();
    part.colour.SetFrameOverride(
        Colour::FromBytes(own.Red(), own.Green(), own.Blue(), uint8_t(float(own.Alpha()) * shown)));
    if (isOfRoom)
        return;
    const float away =
        isOut ? LerpModes::Apply(LeavingCurve, GetProgress()) : 1 - LerpModes::Apply(ArrivalCurve, GetProgress());
    part.position.SetFrameOverride(part.position.GetLiveValue() +
                                   Vector3{0, (subject == Subject::Bar ? BarWay : ContentsWay) * away, 0});
}

float ScreenMotion::GetProgress() const
{
    return std::clamp((time - delay) / (isOut ? SecondsOut : SecondsIn), 0.0f, 1.0f);
}

// The room of a popup appears before its contents and leaves after them. That of a canvas is exchanged for the next one
// when the contents have gone. So two screens never mix.
float ScreenMotion::GetRoomAlpha() const
{
    if (time < delay)
        return 0;
    if (subject == Subject::Popup)
        return isOut ? 1 - Ramp(0.5f, 1) : Ramp(0, 0.4f);
    return isOut && time >= SecondsUntilEmpty ? 0.0f : 1.0f;
}

float ScreenMotion::GetContentsAlpha() const
{
    constexpr float FirstAlpha = 0.3f; // otherwise, the room would look empty for a moment

    if (time < delay)
        return 0;
    if (subject == Subject::Bar)
        return 1;
    if (isOut)
        return 1 - Ramp(0, SecondsUntilEmpty / SecondsOut);
    return subject == Subject::Popup ? Ramp(0.3f, 0.7f) : std::lerp(FirstAlpha, 1.0f, Ramp(0, 0.5f));
}

float ScreenMotion::Ramp(float from, float to) const
{
    return std::clamp((GetProgress() - from) / (to - from), 0.0f, 1.0f);
}
}
