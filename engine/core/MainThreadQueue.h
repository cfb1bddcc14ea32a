#pragma once

#include "engine/core/Delegate.h"

#include <mutex>
#include <vector>

namespace Tavrel
{
// Calls from other threads that have to run on the main thread. The frame driver runs them at the end of each frame.
class MainThreadQueue
{
public:
    static MainThreadQueue& GetInstance();

    void Post(Delegate<void()> call); // any thread; never blocks
    void RunPending();                // calls that are posted during this wait for the next frame
    void Clear();                     // forgets all waiting calls, because their receivers are gone
    static bool IsMainThread();       // the thread that ran the static initialisers

private:
    std::mutex mutex;
    std::vector<Delegate<void()>> calls;
    std::vector<Delegate<void()>> running;
};
}
