#include "game/gameplay/world/GameplayController.h"

#include "engine/core/Log.h"
#include "game/defs/DefGameMode.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"

namespace Tavrel
{
GameplayController::GameplayController() = default;
GameplayController::~GameplayController() = default;

void GameplayController::StartRun(const RunRequest& newRequest)
{
    if (phase != Phase::Idle)
        return;
    request = newRequest;
    if (!request.lab && !request.gameMode)
        request.lab = GetDefs<DefLab>().GetStoryLab(GetProfile()->facts.storyLabIndex);
    phase = Phase::Loading;
    loadingFrames = 0;
    onLoading();
}

void GameplayController::Load()
{
    if (!world)
        world = std::make_unique<GameplayWorld>();
    world->StartRun(request);
    phase = Phase::Running;
    GameSoundManager::GetInstance()->SetInRun(true);
    const DefRecord* place = request.gameMode ? static_cast<const DefRecord*>(request.gameMode) : request.lab;
    Log("A run starts in {0}", place ? place->GetId() : AsciiString("no laboratory"));
    onStarted();
}

void GameplayController::End(EndReason reason)
{
    if (phase != Phase::Running)
        return;
    constexpr const char* Names[] = {"won", "lost", "quit"};
    Log("The run is {0} after {1} s, with {2} points, {3} coins and {4} waves", Names[size_t(reason)],
        int(world->GetRunTime()), world->GetScore().GetPoints(), world->GetScore().GetCoins(),
        world->GetWaves().GetCompletedWaves());
    GameSoundManager::GetInstance()->SetInRun(false);
    onEnded(reason);
    phase = Phase::Idle;
    world->Clear();
}

void GameplayController::Update(float seconds)
{
    constexpr int FramesOfLoadingCanvas = 2; // it has to be seen before the program is busy
    if (phase == Phase::Loading && ++loadingFrames > FramesOfLoadingCanvas)
        Load();
    else if (phase == Phase::Running)
        world->Update(seconds);
}

void GameplayController::Render()
{
    if (phase == Phase::Running)
        world->Render();
}

// For scripts

void GameplayController::QueueWave(const DefWave& wave, WavesType section, bool replacesOthers)
{
    if (GetWorld())
        world->GetWaves().QueueWave(wave, section, replacesOthers);
}

void GameplayController::ResetWaves()
{
    if (GetWorld())
        world->GetWaves().AbortWave();
}

void GameplayController::SetKudosIgnored(bool areIgnored)
{
    if (GetWorld())
        world->GetScore().arePointsIgnored = areIgnored;
}

void GameplayController::SetShootMode(DefAppCommand::ShootMode mode)
{
    if (GetWorld() && world->GetHeroController())
        world->GetHeroController()->GetWeapon().shootMode = HeroWeapon::ShootMode(mode);
}

void GameplayController::SetHeroVelocity(float velocity)
{
    if (GetWorld() && world->GetHeroController())
        world->GetHeroController()->SetVelocity(velocity);
}

void GameplayController::ForceUpgrades(const std::array<DefRef<DefUpgrade>, 3>& upgrades)
{
    if (GetWorld() && world->GetHeroController())
        world->GetHeroController()->GetUpgrades().Force(upgrades);
}
}
