/*
 * Collects calls from any thread under a lock and runs them in the order they were posted.
 */
#include "engine/core/MainThreadQueue.h"

#include <thread>

namespace Tavrel
{
namespace
{
const std::thread::id MainThread = std::this_thread::get_id();
}

MainThreadQueue& MainThreadQueue::GetInstance()
{
    static MainThreadQueue* const queue = new MainThreadQueue; // never destroyed: workers may post until the end
    return *queue;
}

void MainThreadQueue::Post(Delegate<void()> call)
{
    std::lock_guard lock(mutex);
    calls.push_back(std::move(call));
}

void MainThreadQueue::RunPending()
{
    {
        std::lock_guard lock(mutex);
        // The calls run without the lock, so they can post; new ones land in the emptied vector.
        std::swap(calls, running);
    }
    for (const Delegate<void()>& call : running)
        call();
    running.clear();
}

void MainThreadQueue::Clear()
{
    std::vector<Delegate<void()>> dropped; // destroyed without the lock, as their destructors may post
    // Locked after dropped is declared, so it unlocks before dropped is destroyed.
    std::lock_guard lock(mutex);
    std::swap(calls, dropped);
}

bool MainThreadQueue::IsMainThread() { return std::this_thread::get_id() == MainThread; }
}
