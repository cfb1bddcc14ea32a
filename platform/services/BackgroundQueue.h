#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace Services
{
// One thread that does what it is given, one after another. It begins with the first job, and its end waits until all
// are done.
class BackgroundQueue
{
public:
    BackgroundQueue() = default;
    ~BackgroundQueue();

    void Post(std::function<void()> job); // from any thread; never waits
    void Finish();                        // waits until all that was posted is done

private:
    void Run();

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> jobs;
    bool isBusy = false;
    bool isEnding = false;
    std::thread thread;
};
}
