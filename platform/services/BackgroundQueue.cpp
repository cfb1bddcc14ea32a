/*
 * Hands functions to one worker thread through a deque that a mutex guards; a single condition
 * variable announces every change of state. The worker shares the State through a shared_ptr, so
 * it can outlive the queue object. The queue counts as idle only when no job is waiting and none
 * is running.
 */
#include "platform/services/BackgroundQueue.h"

#include <condition_variable>
#include <deque>
#include <mutex>

namespace Services
{
struct BackgroundQueue::State
{
    bool IsIdle() const { return jobs.empty() && !isBusy; }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> jobs;
    bool isBusy = false;
    bool isEnding = false;
};

namespace
{
// Finite, because wait_for adds it to the current time, which the largest possible duration would
// overflow.
constexpr std::chrono::hours Forever(24 * 365);
}

BackgroundQueue::BackgroundQueue() : BackgroundQueue(Forever) {}

BackgroundQueue::BackgroundQueue(std::chrono::milliseconds patience)
    : patience(patience), state(std::make_shared<State>())
{
}

BackgroundQueue::~BackgroundQueue()
{
    if (!thread.joinable())
        return;
    std::unique_lock lock(state->mutex);
    state->isEnding = true;
    state->changed.notify_all();
    const bool isDone = state->changed.wait_for(lock, patience, [this] { return state->IsIdle(); });
    // After a timeout, jobs that haven't started are dropped. The detached thread ends once its
    // current job returns, because isEnding is set and the deque is empty.
    state->jobs.clear();
    lock.unlock();
    if (isDone)
        thread.join();
    else
        thread.detach();
}

void BackgroundQueue::Post(std::function<void()> job)
{
    {
        const std::lock_guard lock(state->mutex);
        state->jobs.push_back(std::move(job));
        if (!thread.joinable())
            thread = std::thread([state = state] { Run(state); });
    }
    state->changed.notify_all();
}

void BackgroundQueue::Finish()
{
    std::unique_lock lock(state->mutex);
    state->changed.wait(lock, [this] { return state->IsIdle(); });
}

void BackgroundQueue::Run(const std::shared_ptr<State>& state)
{
    std::unique_lock lock(state->mutex);
    while (true)
    {
        state->changed.wait(lock, [&state] { return state->isEnding || !state->jobs.empty(); });
        if (state->jobs.empty())
            return;
        const std::function<void()> job = std::move(state->jobs.front());
        state->jobs.pop_front();
        // Set under the same lock as the removal; otherwise Finish could see an empty deque and
        // return before this job has run.
        state->isBusy = true;
        lock.unlock();
        job();
        lock.lock();
        state->isBusy = false;
        state->changed.notify_all();
    }
}
}
