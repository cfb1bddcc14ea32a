#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <thread>

namespace Services
{
// Runs jobs one after another on its own thread, which starts with the first job. The destructor waits for all jobs.
class BackgroundQueue
{
public:
    BackgroundQueue();
    // For jobs that may hang, such as those that use a network folder: the destructor waits no longer than this. A
    // hanging job then outlives the queue, so jobs must own everything that they use.
    explicit BackgroundQueue(std::chrono::milliseconds patience);
    ~BackgroundQueue();

    void Post(std::function<void()> job); // from any thread; never blocks
    void Finish();                        // blocks until every posted job is done

private:
    struct State;
    static void Run(const std::shared_ptr<State>& state);

    const std::chrono::milliseconds patience;
    const std::shared_ptr<State> state;
    std::thread thread;
};
}
