#pragma once

#include "engine/core/Event.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/world/Loadout.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunRevival.h"

#include <memory>

namespace Tavrel
{
class GameplayWorld;
class RunAssets;

// Starts, updates and ends runs. Every run goes through here.
class GameplayController final : public RunControl
{
public:
    using EndReason = DefAppCommand::EndReason;

    static GameplayController* GetInstance() // null while there is none
    {
        return static_cast<GameplayController*>(RunControl::GetInstance());
    }
    static GameplayWorld* FindWorld() // null between runs, and without a controller
    {
        const GameplayController* controller = GetInstance();
        return controller ? controller->GetWorld() : nullptr;
    }

    GameplayController();
    ~GameplayController();

    void StartRun(const RunRequest& request) override; // ignored while one is played
    bool IsStarting() const override { return phase == Phase::Loading; }
    bool IsRunning() const override { return phase == Phase::Running; }
    void End(EndReason reason) override;
    void Leave(); // the program ends: settles the run if it is won or lost already, otherwise quits it

    Vector2 GetListener() const; // the hero's position, where sounds are heard from
    GameplayWorld* GetWorld() const { return IsRunning() ? world.get() : nullptr; } // null between runs
    const RunRequest& GetRequest() const { return request; }                        // the current or last run's
    EndReason GetLastEnd() const { return lastEnd; }
    RunResults& GetResults() { return results; } // the last run's
    RunRevival& GetRevival() { return revival; }

    void Update(float seconds); // once per frame
    void KeepAssets();          // call once per frame to keep them loaded for another run
    void Render();

    void LogBehaviors(); // also starts recording what their tasks fire

    // For the current run
    void QueueWave(const DefWave& wave, WavesType section, bool replacesOthers) override;
    void ResetWaves() override;
    void SetKudosIgnored(bool areIgnored) override;
    void SetShootMode(DefAppCommand::ShootMode mode) override;
    void SetHeroVelocity(float velocity) override;
    void ForceUpgrades(const std::array<DefRef<DefUpgrade>, 3>& upgrades) override;

    // For the screens
    Event<> onLoading;
    Event<> onStarted;
    Event<EndReason> onEnded; // the world still exists

private:
    enum class Phase
    {
        Idle,
        Loading,
        Running
    };
    void Start();
    void EndWhenFinished();

    const bool isClip; // asked for in every frame
    std::unique_ptr<RunAssets> assets;
    std::unique_ptr<GameplayWorld> world;
    RunRequest request;
    Loadout loadout;
    RunResults results;
    RunRevival revival;
    Phase phase = Phase::Idle;
    bool isEnding = false;
    EndReason lastEnd = EndReason::Quit;
    float loadingSeconds = 0;
    float endSeconds = 0; // for which the last run's world is still drawn
};
}
