#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>

namespace Tavrel
{
// A semaphore that counts up to a maximum and ignores further signals.
class Semaphore
{
public:
    static constexpr int NoMaximum = 0x7fffffff;

    explicit Semaphore(int initialCount = 0, int maximumCount = NoMaximum) : count(initialCount), maximum(maximumCount)
    {
    }

    void Signal(int units = 1);
    bool Wait(std::optional<std::chrono::microseconds> timeout = {}); // false when it timed out

private:
    std::mutex mutex;
    std::condition_variable raised;
    int count;
    const int maximum;
};
}
