#pragma once

#include "engine/core/Delegate.h"

#include <mutex>
#include <vector>

namespace Tavrel
{
// What other threads want done on the main thread. The frame driver runs it once a frame, at the frame's end.
class MainThreadQueue
{
public:
    static MainThreadQueue& GetInstance();

    void Post(Delegate<void()> call); // from any thread; never waits
    void RunPending();                // what is posted meanwhile waits for the next frame
    void Clear();                     // drops what waits, when those that it was meant for are gone
    static bool IsMainThread();       // the thread that ran static initialisers

private:
    std::mutex mutex;
    std::vector<Delegate<void()>> calls;
    std::vector<Delegate<void()>> running;
};
}
