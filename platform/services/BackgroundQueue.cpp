#include "platform/services/BackgroundQueue.h"

namespace Services
{
BackgroundQueue::~BackgroundQueue()
{
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    changed.notify_all();
    if (thread.joinable())
        thread.join();
}

void BackgroundQueue::Post(std::function<void()> job)
{
    {
        const std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
        if (!thread.joinable())
            thread = std::thread(&BackgroundQueue::Run, this);
    }
    changed.notify_all();
}

void BackgroundQueue::Finish()
{
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return jobs.empty() && !isBusy; });
}

void BackgroundQueue::Run()
{
    std::unique_lock lock(mutex);
    while (true)
    {
        changed.wait(lock, [this] { return isEnding || !jobs.empty(); });
        if (jobs.empty())
            return;
        const std::function<void()> job = std::move(jobs.front());
        jobs.pop_front();
        isBusy = true;
        lock.unlock();
        job();
        lock.lock();
        isBusy = false;
        changed.notify_all();
    }
}
}
