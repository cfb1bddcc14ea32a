#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/WorkerPool.h"

namespace Tavrel::VelloUI::Async
{
class InvokeJob;

struct InvokeJobEventParameters
{
    SmartPtr<InvokeJob> job; // the finished job, with its results
};

// Runs its work on the worker pool, then notifies its listener on the main thread.
class InvokeJob : public PoolTask
{
public:
    using Completed = Delegate<void(InvokeJobEventParameters&)>;

    InvokeJob(Delegate<void()> work, Completed completed) : work(std::move(work)), completed(std::move(completed)) {}
    ~InvokeJob() override { Finish(); }

protected:
    void Run() override;

private:
    void Deliver();

    Delegate<void()> work;
    Completed completed;
};
}
