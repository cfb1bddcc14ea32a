/*
 * Eases displayed numbers and bar trails towards their new values, and passes on panel switches
 * and pictures only when there is something to show.
 */
#include "game/screens/run/HudValue.h"

#include "game/defs/DefBlocks.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
void HudValue::SetTarget(double value)
{
    if (value == target)
        return;
    target = value;
    // Kept until the target changes again, which makes the speed constant: from 0 to 100 in 2
    // seconds is 50 per second to the end.
    distance = std::abs(target - current);
}

void HudValue::Update(double seconds, bool isHeroDown)
{
    if (current == target)
        return;
    const double time = isHeroDown ? durationWhileDown : duration;
    // A rate comes first, then the duration. With neither, the step is the whole distance and the
    // value jumps.
    const double step = rate > 0 ? rate * seconds : time > 0 ? distance / time * seconds : distance;
    current = current < target ? std::min(current + step, target) : std::max(current - step, target);
}

void HudTrail::Update(float bar, float seconds)
{
    constexpr float Delay = 0.3f;
    constexpr float Speed = 1.5f; // bar lengths per second

    // A rising bar takes the trail along and rearms the delay. Further losses while the trail is
    // longer don't restart it.
    if (bar >= part)
    {
        part = bar;
        delay = Delay;
    }
    else if (delay > 0)
        delay -= seconds;
    else
        part = std::max(part - Speed * seconds, bar);
}

void SwitchPanel(LastShown<bool>& last, bool isOn, const char* onTrigger, const char* offTrigger)
{
    if (last.Set(isOn))
        Element(HudGame).FireTrigger(isOn ? onTrigger : offTrigger);
}

void ShowPicture(const Element& element, const Picture& picture)
{
    if (!picture.texture.IsEmpty())
        element.SetPicture(picture);
}
}
