#pragma once

#include "engine/core/Semaphore.h"
#include "engine/core/Thread.h"

namespace Tavrel
{
class WorkerPool;

// One thread of the worker pool. It sleeps until it is woken, then runs jobs until the queue is empty.
class WorkerThread final : public Thread
{
public:
    WorkerThread(WorkerPool& pool, int coreIndex);
    ~WorkerThread() override;

    void Wake() { wake.Signal(); }

private:
    void Work() override;

    WorkerPool& pool;
    Semaphore wake;
};
}
