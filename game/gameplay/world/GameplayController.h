#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunResults.h"

#include <memory>

namespace Tavrel
{
class GameplayWorld;
class RunAssets;

// Starts runs, moves the one that is played, and ends it. All ways into a run lead here.
class GameplayController final : public RunControl
{
public:
    using EndReason = DefAppCommand::EndReason;

    static GameplayController* GetInstance() // null before and after
    {
        return static_cast<GameplayController*>(RunControl::GetInstance());
    }

    GameplayController();
    ~GameplayController();

    void StartRun(const RunRequest& request) override; // nothing while one is played
    bool IsStarting() const override { return phase == Phase::Loading; }
    bool IsRunning() const override { return phase == Phase::Running; }
    void End(EndReason reason) override;

    Vector2 GetListener() const; // the hero's place, from which sounds are heard
    GameplayWorld* GetWorld() const { return IsRunning() ? world.get() : nullptr; } // null between runs
    const RunRequest& GetRequest() const { return request; } // of the present run, or the last one
    EndReason GetLastEnd() const { return lastEnd; }
    RunResults& GetResults() { return results; } // of the last run

    void Update(float seconds); // once a frame
    void Render();

    void LogBehaviors(); // of what is alive; from the first call on, with what they have done since

    // For the run that is played
    void QueueWave(const DefWave& wave, WavesType section, bool replacesOthers) override;
    void ResetWaves() override;
    void SetKudosIgnored(bool areIgnored) override;
    void SetShootMode(DefAppCommand::ShootMode mode) override;
    void SetHeroVelocity(float velocity) override;
    void ForceUpgrades(const std::array<DefRef<DefUpgrade>, 3>& upgrades) override;

    // For the screens, which open and close with it
    Event<> onLoading;
    Event<> onStarted;
    Event<EndReason> onEnded; // the world is still there

private:
    enum class Phase
    {
        Idle,
        Loading,
        Running
    };
    void Start();
    void EndWhenFinished();

    std::unique_ptr<RunAssets> assets;
    std::unique_ptr<GameplayWorld> world;
    RunRequest request;
    RunResults results;
    Phase phase = Phase::Idle;
    bool isEnding = false;
    EndReason lastEnd = EndReason::Quit;
    int loadingFrames = 0;
};
}
