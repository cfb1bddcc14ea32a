#include "game/gameplay/world/RunClock.h"

#include <algorithm>
#include <iterator>

namespace Tavrel
{
int RunClock::TakeSteps(float seconds, float factor)
{
    constexpr float Factors[] = {0.125f, 0.25f, 0.5f, 1, 2, 3, 4};
    constexpr float Tolerance = 0.001f; // so that a frame as long as a step always counts as one
    rest += seconds * factor * Factors[std::min(size_t(speed), std::size(Factors) - 1)];
    const int steps = std::max(int(rest / Step + Tolerance), 0);
    rest = std::max(rest - float(steps) * Step, 0.0f);
    return steps;
}
}
