#include "platform/app/FramePacer.h"

#include <algorithm>
#include <thread>

namespace App
{

using namespace std::chrono_literals;

void FramePacer::Wait()
{
    constexpr auto frame = std::chrono::nanoseconds(1s) / 60;
    // A display that runs at about 60 Hz sets the pace by itself; sleeping for its small lead would cost a refresh.
    constexpr auto lead = 3ms;

    const auto now = std::chrono::steady_clock::now();
    next = std::max(next + frame, now - frame); // time lost to a long frame is not caught up
    if (next > now + lead)
        std::this_thread::sleep_until(next);
}

}
