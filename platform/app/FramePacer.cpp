#include "platform/app/FramePacer.h"

#include <algorithm>
#include <thread>

namespace App
{

void FramePacer::Wait(double framesPerSecond)
{
    using Clock = std::chrono::steady_clock;
    const auto frame = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1 / framesPerSecond));
    const auto now = Clock::now();
    next = std::max(next + frame, now - frame); // the time lost in a long frame isn't made up for
    std::this_thread::sleep_until(next);
}

}
