/*
 * Starts the game once and plays runs in it one after another, driven by a callback after each
 * frame. `Look` works as a small state machine: it notes results while a run goes on, declines
 * revivals, stores the result when the run has ended, then starts the next run or stops the game.
 */
#include "tests/support/RunSeries.h"

#include "engine/platform/ios/FrameDriver.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/RunScore.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

std::vector<PlayedRun> RunSeries::Play(int count, int maxMinutes)
{
    // The runs share one limit: 3 runs of up to 5 minutes get 3 * 18000 = 54000 frames, and a run
    // that is still going on at the end isn't stored.
    const int maxFrames = maxMinutes * 60 * 60;
    GameRun().Play(FrameOfOpenMenu + count * maxFrames,
                   [this, count](int frame)
                   {
                       if (frame == FrameOfOpenMenu && onStart)
                           onStart();
                       if (frame >= FrameOfOpenMenu)
                           Look(count);
                   });
    return played;
}

void RunSeries::Look(int count)
{
    GameplayController& controller = *GameplayController::GetInstance();
    if (controller.IsRunning())
    {
        isPlaying = true;
        if (isSteered)
            player.Update(*controller.GetWorld());
        Note();
        if (onPlaying)
            onPlaying();
    }
    if (controller.GetRevival().IsOffered())
        controller.GetRevival().Decline();
    if (controller.IsRunning() || controller.IsStarting())
        return;
    // `isPlaying` is set only while a run goes on, so each run is stored once, and nothing is
    // stored before the first.
    if (std::exchange(isPlaying, false))
    {
        run.isWon = controller.GetLastEnd() == GameplayController::EndReason::Win;
        played.push_back(std::exchange(run, {}));
        if (onEnded)
            onEnded();
    }
    if (int(played.size()) < count)
        controller.StartRun(makeRequest(int(played.size())));
    else
        FrameDriver::GetInstance().Stop();
}

void RunSeries::Note()
{
    GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
    const WaveDirector& waves = world.GetWaves();
    run.seconds = world.GetRunTime();
    run.points = world.GetScore().GetPoints();
    run.coins = world.GetScore().GetCoins();
    run.waves = waves.GetCompletedWaves();
    // Keeps the last known distance if the hero is already gone.
    run.distance = world.GetHero() ? world.GetHero()->GetPosition().x : run.distance;
    run.hasMetMiniboss |= waves.IsMinibossWave();
    run.hasMetBoss |= waves.IsBossFight();
}
