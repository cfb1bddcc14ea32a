#include "game/gameplay/world/RunClock.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace Tavrel
{
// Frames are never measured exactly. One that is nearly as long as some whole steps counts as these, or else a display
// with 60 frames a second would show two steps now and none then. The difference is made up for when it is a step long.
float RunClock::Settle(float seconds)
{
    constexpr float Nearly = 0.1f; // of a step
    const float whole = std::round(seconds / Step) * Step;
    if (whole == 0 || std::abs(seconds - whole) > Nearly * Step)
        return seconds;
    drift += seconds - whole;
    return std::abs(drift) < Step ? whole : whole + std::exchange(drift, 0.0f);
}

int RunClock::TakeSteps(float seconds, float factor)
{
    constexpr float Factors[] = {0.125f, 0.25f, 0.5f, 1, 2, 3, 4};
    constexpr float Tolerance = 0.001f; // so that a frame as long as a step always counts as one
    rest += Settle(seconds * factor * Factors[std::min(size_t(speed), std::size(Factors) - 1)]);
    const int steps = std::max(int(std::ceil(rest / Step - Tolerance)), 0);
    rest = std::min(rest - float(steps) * Step, 0.0f);
    return steps;
}
}
