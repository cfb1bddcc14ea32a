#pragma once

#include "game/screens/base/Element.h"

#include <optional>

namespace Tavrel
{
// A number on the display that runs to its new value instead of jumping
class HudValue
{
public:
    static HudValue WithRate(double perSecond) { return {perSecond, 0, 0}; }
    static HudValue WithDuration(double seconds, double secondsWhileDown) { return {0, seconds, secondsWhileDown}; }

    void SetTarget(double value);
    void JumpToTarget() { current = target; }
    void Update(double seconds, bool isHeroDown);
    double Get() const { return current; }

private:
    HudValue(double rate, double duration, double durationWhileDown)
        : rate(rate), duration(duration), durationWhileDown(durationWhileDown)
    {
    }

    double current = 0;
    double target = 0;
    double distance = 0; // distance when the target last changed
    double rate;         // per second; if 0, the durations apply
    double duration;
    double durationWhileDown;
};

// The pale part of a bar: after a loss it stays for a moment, then follows the bar.
class HudTrail
{
public:
    void Update(float bar, float seconds);
    float Get() const { return part; }

private:
    float part = 0;
    float delay = 0;
};

// Remembers the last value that the layout got, so that only changes are passed on.
template <typename T>
class LastShown
{
public:
    bool Set(const T& value) // true if the value is new
    {
        if (last == value)
            return false;
        last = value;
        return true;
    }

private:
    std::optional<T> last;
};

// Fires the trigger for the new state if it has changed.
void SwitchPanel(LastShown<bool>& last, bool isOn, const char* onTrigger, const char* offTrigger);

void ShowPicture(const Element& element, const Picture& picture); // keeps the present one if there is no other
}
