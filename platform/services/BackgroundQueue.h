#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace Services
{
// Runs jobs one after another on its own thread, which starts with the first job. The destructor waits for all jobs.
class BackgroundQueue
{
public:
    BackgroundQueue() = default;
    ~BackgroundQueue();

    void Post(std::function<void()> job); // from any thread; never blocks
    void Finish();                        // blocks until every posted job is done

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
