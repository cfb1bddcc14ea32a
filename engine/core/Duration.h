/*
 * Converts fractional hours to whole seconds, rounded to the nearest: 1.5 gives 5400.
 */
#pragma once

#include <cmath>
#include <cstdint>

namespace Tavrel
{
constexpr int64_t SecondsPerHour = 3600;
constexpr int64_t SecondsPerDay = 24 * SecondsPerHour;

inline int64_t HoursToSeconds(double hours) { return std::llround(hours * SecondsPerHour); }
}
