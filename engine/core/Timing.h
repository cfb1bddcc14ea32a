#pragma once

#include <cstdint>

namespace Tavrel
{
// The engine's clock. The frame driver ticks it once a frame; everything else only reads it.
class Timing
{
public:
    static Timing& GetInstance();

    void Tick();
    void Tick(double fixedSeconds);                         // a frame of exactly this length, for repeatable runs
    uint64_t GetFrameNumber() const { return frameNumber; } // 0 after the first tick
    double GetLastFrameSeconds() const { return double(frameMicroseconds) / 1'000'000; }

    static uint64_t GetMicroseconds();        // monotonic
    static uint64_t GetElapsedMicroseconds(); // since the first call
    static uint64_t GetElapsedMilliseconds() { return GetElapsedMicroseconds() / 1000; }
    static double GetElapsedSeconds() { return double(GetElapsedMicroseconds()) / 1'000'000; }
    static int64_t GetWallClockSeconds(); // since 1970

private:
    uint64_t frameNumber = 0;
    uint64_t tickMicroseconds = 0;
    uint64_t frameMicroseconds = 0;
    bool isStarted = false;
};
}
