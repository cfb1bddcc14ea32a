#include "platform/app/FramePacer.h"

#include <algorithm>
#include <thread>

namespace App
{

using namespace std::chrono_literals;

void FramePacer::Wait()
{
    constexpr auto frame = std::chrono::nanoseconds(1s) / 60;
    // A display with about 60 Hz sets the pace by itself. Sleeping because it is slightly early would miss a refresh.
    constexpr auto lead = 3ms;

    const auto now = std::chrono::steady_clock::now();
    next = std::max(next + frame, now - frame); // the time lost in a long frame isn't made up for
    if (next > now + lead)
        std::this_thread::sleep_until(next);
}

}
