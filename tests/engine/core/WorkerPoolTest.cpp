/*
 * Runs jobs and checks where their parts take place: the work on a worker or in a waiting thread,
 * the completion on the main thread when its queue is run. Also checks cancelling, several threads
 * waiting for one job, and the limit of a semaphore. Jobs hold references to local variables, so a
 * test has to see its jobs through before it returns.
 */
#include "engine/core/InvokeJob.h"
#include "engine/core/MainThreadQueue.h"

#include <gtest/gtest.h>

#include <thread>

using namespace Tavrel;
using VelloUI::Async::InvokeJob;
using VelloUI::Async::InvokeJobEventParameters;

TEST(WorkerPool, JobsCompleteOnTheMainThreadOnce)
{
    WorkerPool& pool = GetWorkerPool();
    pool.EnsureWorkers(4);
    std::atomic<int> worked = 0;
    // Needs no atomic, unlike worked, as completions run on this thread from RunPending.
    int completed = 0;
    constexpr int Count = 200;
    for (int i = 0; i < Count; ++i)
        pool.Submit(MakeSmart<InvokeJob>([&] { ++worked; },
                                         [&](InvokeJobEventParameters& parameters)
                                         {
                                             EXPECT_TRUE(MainThreadQueue::IsMainThread());
                                             EXPECT_TRUE(parameters.job);
                                             ++completed;
                                         }));
    while (completed < Count)
        MainThreadQueue::GetInstance().RunPending();
    EXPECT_EQ(worked, Count);
}

TEST(PoolTask, WaitingRunsAPendingJobAndCancellingPreventsIt)
{
    int runs = 0;
    const auto waited = MakeSmart<InvokeJob>([&] { ++runs; }, nullptr);
    // The job was not submitted to a pool, so Wait runs it itself.
    waited->Wait();
    EXPECT_EQ(runs, 1);
    waited->Cancel();
    EXPECT_EQ(waited->GetState(), PoolTask::State::Done);

    const auto cancelled = MakeSmart<InvokeJob>([&] { ++runs; }, nullptr);
    cancelled->Cancel();
    cancelled->Wait();
    EXPECT_EQ(runs, 1);
    MainThreadQueue::GetInstance().RunPending();
}

TEST(PoolTask, AllWaitingThreadsReturn)
{
    std::atomic<bool> isStarted = false;
    std::atomic<bool> mayEnd = false;
    const auto job = MakeSmart<InvokeJob>(
        [&]
        {
            isStarted = true;
            while (!mayEnd)
                std::this_thread::yield();
        },
        nullptr);
    GetWorkerPool().EnsureWorkers(1);
    GetWorkerPool().Submit(job);
    // Once the worker is inside the job, the threads below can't run it themselves and have to
    // wait.
    while (!isStarted)
        std::this_thread::yield();
    std::vector<std::thread> waiting;
    for (int i = 0; i < 3; ++i)
        waiting.emplace_back([job] { job->Wait(); });
    mayEnd = true;
    for (std::thread& thread : waiting)
        thread.join();
    EXPECT_EQ(job->GetState(), PoolTask::State::Done);
    MainThreadQueue::GetInstance().RunPending();
}

TEST(Semaphore, DropsSignalsBeyondItsMaximum)
{
    using namespace std::chrono_literals;
    Semaphore semaphore(0, 1);
    semaphore.Signal();
    // The semaphore already stands at its limit of 1, so this signal is lost and the second Wait
    // times out.
    semaphore.Signal();
    EXPECT_TRUE(semaphore.Wait(0us));
    EXPECT_FALSE(semaphore.Wait(1000us));
}
