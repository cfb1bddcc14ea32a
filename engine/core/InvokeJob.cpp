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
    // Destroys the delegates here, and not on the worker, which may release this job last.
    const Completed listener = std::exchange(completed, {});
    work.Clear();
    InvokeJobEventParameters parameters{this};
    listener(parameters);
}
}
