#pragma once

#include <optional>

namespace Tavrel
{
// A number of the display on its way to another one, so that the player sees it move.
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
    double distance = 0; // when the target last changed
    double rate;         // a second; 0: each way takes as long as the last two say
    double duration;
    double durationWhileDown;
};

// The pale part of a bar: it stays for a moment where the bar has been, and then runs after it.
class HudTrail
{
public:
    void Update(float bar, float seconds);
    float Get() const { return part; }

private:
    float part = 0;
    float delay = 0;
};

// What the layout was told last, so that it hears only of changes.
template <typename T>
class LastTold
{
public:
    bool Set(const T& value) // true when it has to be told
    {
        if (last == value)
            return false;
        last = value;
        return true;
    }

private:
    std::optional<T> last;
};
}
