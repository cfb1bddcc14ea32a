#pragma once

#include "engine/core/Semaphore.h"
#include "engine/core/SmartPtr.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

namespace Tavrel
{
class WorkerThread;

// A job for the worker pool. It can be cancelled and waited for. Derived classes must call Finish in their destructors,
// while their members still exist.
class PoolTask : public RefCountedBase
{
public:
    enum class State
    {
        Pending,
        Running,
        Done,
        Cancelled
    };

    ~PoolTask() override { Finish(); }

    void Execute(); // runs it, at most once; for workers and Wait
    void Cancel();  // a running one decides itself when to stop
    void Wait();    // runs it on this thread if no worker has started it
    State GetState() const { return state; }
    bool IsCancelRequested() const { return isCancelled; }

protected:
    virtual void Run() = 0; // on a worker thread
    void Finish()
    {
        Cancel();
        Wait();
    }

private:
    std::atomic<State> state = State::Pending;
    std::atomic<bool> isCancelled = false;
    Semaphore completed;
};

// The threads that read, decode and compute. Their results reach the main thread through MainThreadQueue.
class WorkerPool
{
public:
    static WorkerPool& GetInstance();

    void AddWorker(int coreIndex);
    void EnsureWorkers(size_t count);
    size_t GetWorkerCount() const;
    void Submit(SmartPtr<PoolTask> task); // cancelled at once if the pool is shutting down
    SmartPtr<PoolTask> Pop();             // null if the queue is empty

    // Without workers, jobs wait until RunQueued is called. Repeatable runs do that, to get the results in the same
    // frame each time.
    void SetWorkerless(bool isWorkerless);
    void RunQueued();

    // Workers wait so long before each job, as if the machine was slow.
    void SetDelay(std::chrono::milliseconds time) { delay = time; }
    std::chrono::milliseconds GetDelay() const { return delay; }

    // For owners of what workers use. Each worker ends after its current job. The queued ones stay, for new workers or
    // for those who wait for them.
    void EndWorkers();
    void Shutdown(); // cancels the queued jobs and ends the workers

private:
    WorkerPool();
    ~WorkerPool();

    mutable std::mutex mutex;
    std::deque<SmartPtr<PoolTask>> queue;
    std::vector<std::unique_ptr<WorkerThread>> workers;
    bool isShuttingDown = false;
    bool hasWorkers = true;
    std::atomic<std::chrono::milliseconds> delay{};
};

inline WorkerPool& GetWorkerPool() { return WorkerPool::GetInstance(); }
}
