#pragma once

#include "engine/core/Semaphore.h"
#include "engine/core/SmartPtr.h"

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

namespace Tavrel
{
class WorkerThread;

// A job for the worker pool. Whoever holds it may cancel it or wait for it. A class that derives from it calls Finish
// in its destructor, before its members go.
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

    void Execute(); // runs it, at most once; for workers and for who waits
    void Cancel();  // one that is running ends by itself
    void Wait();    // runs it here when no worker has begun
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
    void Submit(SmartPtr<PoolTask> task); // cancelled at once while the pool shuts down
    SmartPtr<PoolTask> Pop();             // nothing when the queue is empty

    // Without workers, jobs wait for whoever calls RunQueued, so a run that must be repeatable has their results in the
    // same frame each time.
    void SetWorkerless(bool isWorkerless);
    void RunQueued();

    void Shutdown(); // ends the workers and cancels what is queued

private:
    WorkerPool();
    ~WorkerPool();

    mutable std::mutex mutex;
    std::deque<SmartPtr<PoolTask>> queue;
    std::vector<std::unique_ptr<WorkerThread>> workers;
    bool isShuttingDown = false;
    bool hasWorkers = true;
};

inline WorkerPool& GetWorkerPool() { return WorkerPool::GetInstance(); }
}
