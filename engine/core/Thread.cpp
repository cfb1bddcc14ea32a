/*
 * Gives an object a thread of its own that can be started again once its work has ended. Two
 * atomic flags carry the state: isRunning goes up in Start and down after Work, while
 * isStopRequested is only a request that Work has to poll.
 */
#include "engine/core/Thread.h"

#include "engine/core/Log.h"

#include <pthread.h>
#include <sched.h>

#include <system_error>

namespace Tavrel
{
namespace
{
// Ordinary users can only lower the priority. If the system refuses, the thread keeps the one it has.
void SetPriority(Thread::Priority priority)
{
    const int highest = sched_get_priority_max(SCHED_RR);
    const sched_param background{.sched_priority = 0};
    // Where the range ends at 99, as on Linux, Highest gets 99 and High gets 49.
    const sched_param urgent{.sched_priority = priority == Thread::Priority::Highest ? highest : highest / 2};
    if (priority < Thread::Priority::Normal)
        pthread_setschedparam(pthread_self(), priority == Thread::Priority::Lowest ? SCHED_IDLE : SCHED_BATCH,
                              &background);
    else if (priority > Thread::Priority::Normal)
        pthread_setschedparam(pthread_self(), SCHED_RR, &urgent);
}
}

Thread::~Thread()
{
    RequestStop();
    // A thread can't join itself, so if the object is destroyed on its own thread, the thread is
    // detached and Join below finds nothing to do.
    if (thread.joinable() && thread.get_id() == std::this_thread::get_id())
        thread.detach();
    Join();
}

void Thread::Start(const AsciiString& name, Priority priority)
{
    if (isRunning || (thread.joinable() && thread.get_id() == std::this_thread::get_id()))
        return;
    if (thread.joinable()) // its previous work has ended
    {
        Join();
        isStopRequested = false;
    }
    // Set before the thread exists; set later, it could overwrite the false from work that has
    // already ended.
    isRunning = true;
    const auto main = [this, name, priority]
    {
        // Linux refuses names of more than 15 characters.
        pthread_setname_np(pthread_self(), name.Substring(0, 15).CString());
        SetPriority(priority);
        Work();
        isRunning = false;
        OnFinished();
    };
    try
    {
        thread = std::thread(main);
    }
    catch (const std::system_error& error)
    {
        isRunning = false;
        Log("{0}: the thread could not be started: {1}", name, error.what());
    }
}

void Thread::Join()
{
    if (thread.joinable())
        thread.join();
}
}
