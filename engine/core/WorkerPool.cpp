/*
 * Queues jobs and hands them to worker threads, or to the thread that waits for them. A task's
 * state decides by atomic exchange who runs it, so a worker, a waiting thread and a canceller can
 * meet on one task. The pool's mutex guards the queue, the workers and the two flags, and is never
 * held while a job runs.
 */
#include "engine/core/WorkerPool.h"

#include "engine/core/WorkerThread.h"

#include <utility>

namespace Tavrel
{
void PoolTask::Execute()
{
    State pending = State::Pending;
    // Only one caller gets past this, which is why a task runs at most once.
    if (!state.compare_exchange_strong(pending, State::Running))
        return;
    if (!isCancelled)
        Run();
    state = isCancelled ? State::Cancelled : State::Done;
    completed.Signal(Semaphore::NoMaximum);
}

void PoolTask::Cancel()
{
    if (state == State::Done)
        return;
    // Must come before the exchange: if a worker takes the task in between, it still sees the
    // request.
    isCancelled = true;
    State pending = State::Pending;
    if (state.compare_exchange_strong(pending, State::Cancelled))
        completed.Signal(Semaphore::NoMaximum);
}

void PoolTask::Wait()
{
    // Returns at once if the task is running elsewhere or has ended. A task must not wait for
    // itself, as completed is signalled only after Run.
    Execute();
    if (state != State::Running)
        return;
    completed.Wait();
    completed.Signal(); // for the next waiting thread
}

WorkerPool& WorkerPool::GetInstance()
{
    static WorkerPool pool;
    return pool;
}

// Defined here because destroying the workers needs the complete WorkerThread, which the header
// only declares.
WorkerPool::WorkerPool() = default;
WorkerPool::~WorkerPool() { Shutdown(); }

void WorkerPool::AddWorker(int coreIndex)
{
    std::lock_guard lock(mutex);
    if (!isShuttingDown && hasWorkers)
        workers.push_back(std::make_unique<WorkerThread>(*this, coreIndex));
}

void WorkerPool::EnsureWorkers(size_t count)
{
    for (size_t i = GetWorkerCount(); i < count; ++i)
        AddWorker(0);
}

size_t WorkerPool::GetWorkerCount() const
{
    std::lock_guard lock(mutex);
    return workers.size();
}

void WorkerPool::Submit(SmartPtr<PoolTask> task)
{
    if (!task)
        return;
    std::unique_lock lock(mutex);
    if (isShuttingDown)
    {
        lock.unlock();
        task->Cancel();
        return;
    }
    queue.push_back(std::move(task));
    for (const auto& worker : workers)
        worker->Wake();
}

SmartPtr<PoolTask> WorkerPool::Pop()
{
    std::lock_guard lock(mutex);
    if (queue.empty())
        return {};
    SmartPtr<PoolTask> task = std::move(queue.front());
    queue.pop_front();
    return task;
}

void WorkerPool::SetWorkerless(bool isWorkerless)
{
    {
        std::lock_guard lock(mutex);
        // Set before the workers end, so that AddWorker can't bring in new ones meanwhile.
        // Switching back creates none.
        hasWorkers = !isWorkerless;
    }
    if (isWorkerless)
        EndWorkers();
}

void WorkerPool::EndWorkers()
{
    std::unique_lock lock(mutex);
    const auto ending = std::exchange(workers, {});
    lock.unlock(); // workers still ask for jobs before they end
    // All are asked first and joined afterwards, when the vector is destroyed, so they finish side
    // by side. Not to be called from a job, whose worker would have to join itself.
    for (const auto& worker : ending)
        worker->RequestStop();
}

void WorkerPool::RunQueued()
{
    while (const SmartPtr<PoolTask> task = Pop())
        task->Execute();
}

void WorkerPool::Shutdown()
{
    {
        std::lock_guard lock(mutex);
        // From here on Submit cancels what it is given, so the queue can only shrink.
        isShuttingDown = true;
    }
    EndWorkers();
    while (const SmartPtr<PoolTask> task = Pop())
        task->Cancel();
}
}
