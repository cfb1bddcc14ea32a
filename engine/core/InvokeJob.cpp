#include "engine/core/InvokeJob.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel::VelloUI::Async
{
void InvokeJob::Run()
{
    work();
    MainThreadQueue::GetInstance().Post({SmartPtr<InvokeJob>(this), &InvokeJob::Deliver});
}

void InvokeJob::Deliver()
{
    // What the delegates hold is let go here, never on the worker that may have the last reference to this job.
    const Completed listener = std::exchange(completed, {});
    work.Clear();
    InvokeJobEventParameters parameters{this};
    listener(parameters);
}
}
