#pragma once

#include <cstdint>

namespace Tavrel
{
constexpr int64_t SecondsPerHour = 3600;
constexpr int64_t SecondsPerDay = 24 * SecondsPerHour;
}
