/*
 * Steps a 64-bit linear congruential generator and fits its output to integer ranges with a
 * multiplication and a shift.
 */
#include "engine/core/Random.h"

#include "engine/core/Timing.h"

namespace Tavrel
{
Random::Random() : state(uint32_t(Timing::GetMicroseconds())) {}

Random& Random::GetGlobal()
{
    static Random generator;
    return generator;
}

uint32_t Random::Next()
{
    state = state * 0x5D588B656C078965u + 2531011;
    // The low bits of such a state repeat after short periods, so the high half is the result.
    return uint32_t(state >> 32);
}

float Random::NextFloat()
{
    constexpr uint64_t Steps = 0x7FFFF;
    return float(uint64_t(Next()) * (Steps + 1) >> 32) / float(Steps);
}

uint32_t Random::NextBelow(uint32_t count) { return uint32_t(uint64_t(Next()) * count >> 32); }

int Random::NextBetween(int lowest, int highest)
{
    return highest <= lowest ? lowest : int(int64_t(lowest) + NextBelow(uint32_t(int64_t(highest) - lowest + 1)));
}
}
