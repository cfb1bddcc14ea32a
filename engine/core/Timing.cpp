/*
 * Measures frame lengths and elapsed time on a monotonic clock; only the wall clock can jump when
 * the system time is changed.
 */
#include "engine/core/Timing.h"

#include <chrono>

namespace Tavrel
{
Timing& Timing::GetInstance()
{
    static Timing timing;
    return timing;
}

void Timing::Tick()
{
    const uint64_t now = GetMicroseconds();
    // The first tick has no predecessor, so its length and frame number are 0; isStarted must
    // therefore change last.
    frameMicroseconds = isStarted ? now - tickMicroseconds : 0;
    frameNumber += isStarted;
    tickMicroseconds = now;
    isStarted = true;
}

void Timing::Tick(double fixedSeconds)
{
    Tick();
    // Replaces the measured length, rounded to whole microseconds: 1/60 second becomes 16667.
    frameMicroseconds = uint64_t(fixedSeconds * 1'000'000 + 0.5);
}

uint64_t Timing::GetMicroseconds()
{
    using namespace std::chrono;
    return uint64_t(duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count());
}

uint64_t Timing::GetElapsedMicroseconds()
{
    static const uint64_t start = GetMicroseconds();
    return GetMicroseconds() - start;
}

int64_t Timing::GetWallClockSeconds()
{
    using namespace std::chrono;
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}
}
