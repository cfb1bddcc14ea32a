#pragma once

#include "engine/core/Singleton.h"
#include "engine/core/WorkerPool.h"
#include "game/services/PatchQuery.h"

#include <utility>

namespace Tavrel
{
// Downloads and installs a patch that PatchQuery has found, once the player agrees. The title screen shows the
// progress.
class PatchDownload : public Singleton<PatchDownload>
{
public:
    enum class State
    {
        Idle,
        Running,
        Failed,  // nothing has changed; the patch isn't offered again today
        Finished // mounted when the game restarts
    };

    void Start(const PatchQuery::Patch& wanted);
    void Update(); // once a frame
    State GetState() const { return state; }
    State TakeOutcome() { return state == State::Running ? state : std::exchange(state, State::Idle); }
    float GetProgress() const; // from 0 to 1

private:
    void Receive(const Net::HttpResponse& response);
    void Fail(const AsciiString& reason);

    State state = State::Idle;
    PatchQuery::Patch patch;
    Net::HttpRequestManager http;
    SmartPtr<PoolTask> installing;
    std::shared_ptr<std::atomic<bool>> isInstalled;
};
}
