#include "game/screens/base/ScreenMotion.h"

#include "engine/core/LerpModes.h"
#include "engine/ui/components/ComponentVisual.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr float ContentsWay = 16; // how far contents slide, in units of the layout
constexpr float BarWay = -56;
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
    static const int ArrivalCurve = LerpModes::FromName("EaseOutBack");
    static const int LeavingCurve = LerpModes::FromName("EaseInCubic");

    const float part = std::clamp((time - delay) / (isOut ? SecondsOut : SecondsIn), 0.0f, 1.0f);
    const float away = isOut ? LerpModes::Apply(LeavingCurve, part) : 1 - LerpModes::Apply(ArrivalCurve, part);
    // The background of a popup appears before its contents and leaves after them, so that two screens never mix.
    const auto ramp = [part](float from, float to) { return std::clamp((part - from) / (to - from), 0.0f, 1.0f); };
    const bool isPopup = subject == Subject::Popup;
    const float backdrop = !isPopup ? 1 : isOut ? 1 - ramp(0.5f, 1) : ramp(0, 0.4f);
    const float contents = subject == Subject::Bar ? 1
                           : isOut                 ? 1 - ramp(0, 0.6f)
                           : isPopup               ? ramp(0.3f, 0.7f)
                                                   : ramp(0, 0.5f);
    for (Component* child = layout.Get()->GetFirstChild(); child; child = child->GetNextSibling())
    {
        auto* visual = GameCore::Cast<ComponentVisual>(child);
        if (!visual)
            continue;
        const bool isBackdrop = visual->GetDock() == UIDock::Fill;
        const Colour own = visual->colour.GetLiveValue();
        const float shown = time < delay ? 0 : isBackdrop ? backdrop : contents;
        visual->colour.SetFrameOverride(
            Colour::FromBytes(own.Red(), own.Green(), own.Blue(), uint8_t(float(own.Alpha()) * shown)));
        if (!isBackdrop)
            visual->position.SetFrameOverride(visual->position.GetLiveValue() +
                                              Vector3{0, (subject == Subject::Bar ? BarWay : ContentsWay) * away, 0});
    }
}
}
