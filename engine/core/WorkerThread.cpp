/*
 * Runs the pool's jobs on one thread, sleeping on a semaphore while there are none.
 */
#include "engine/core/WorkerThread.h"

#include "engine/core/WorkerPool.h"

#include <cstdio>
#include <thread>

namespace Tavrel
{
WorkerThread::WorkerThread(WorkerPool& pool, int coreIndex) : pool(pool)
{
    char name[48];
    // The system's thread name keeps only the first 15 characters, "WorkerThread - ", so the core
    // number doesn't appear there.
    std::snprintf(name, sizeof name, "WorkerThread - Core: 0x%08x", unsigned(coreIndex));
    Start(name, Priority::Low);
}

WorkerThread::~WorkerThread()
{
    // The request must precede the wake; otherwise the thread could wake, find no job and sleep
    // again, and Join would wait forever.
    RequestStop();
    Wake();
    Join();
}

void WorkerThread::Work()
{
    while (!IsStopRequested())
    {
        wake.Wait();
        while (!IsStopRequested())
        {
            const SmartPtr<PoolTask> task = pool.Pop();
            if (!task)
                break;
            std::this_thread::sleep_for(pool.GetDelay());
            // A job already taken is still executed after a stop request, since it is no longer in
            // the queue.
            task->Execute();
        }
    }
}
}
