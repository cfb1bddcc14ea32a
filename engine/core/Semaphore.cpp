/*
 * Guards a count with a mutex and lets waiting threads sleep on a condition variable until it is
 * above 0.
 */
#include "engine/core/Semaphore.h"

#include <algorithm>

namespace Tavrel
{
void Semaphore::Signal(int units)
{
    std::lock_guard lock(mutex);
    // Limits the units before adding them, so the sum can't overflow; negative units add nothing.
    const int added = std::clamp(units, 0, maximum - count);
    count += added;
    if (added == 1)
        raised.notify_one();
    else if (added > 1)
        raised.notify_all();
}

bool Semaphore::Wait(std::optional<std::chrono::microseconds> timeout)
{
    std::unique_lock lock(mutex);
    const auto isRaised = [this] { return count > 0; };
    if (!timeout)
        raised.wait(lock, isRaised);
    else if (!raised.wait_for(lock, *timeout, isRaised))
        return false;
    --count;
    return true;
}
}
