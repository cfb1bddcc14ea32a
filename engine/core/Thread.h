#pragma once

#include "engine/core/AsciiString.h"

#include <atomic>
#include <thread>

namespace Tavrel
{
// An object with its own thread. Derived classes must call Join in their destructors, while their members still exist.
class Thread
{
public:
    enum class Priority
    {
        Lowest = -2,
        Low,
        Normal,
        High,
        Highest
    };

    Thread() = default;
    Thread(const Thread&) = delete;
    Thread& operator=(const Thread&) = delete;
    virtual ~Thread();

    void Start(const AsciiString& name, Priority priority = Priority::Normal); // does nothing if it is running
    void RequestStop() { isStopRequested = true; }
    void Join(); // not from its own thread
    bool IsRunning() const { return isRunning; }
    bool IsStopRequested() const { return isStopRequested; }

protected:
    virtual void Work() = 0;     // on the new thread
    virtual void OnFinished() {} // on the new thread, after the work

private:
    std::thread thread;
    std::atomic<bool> isRunning = false;
    std::atomic<bool> isStopRequested = false;
};
}
