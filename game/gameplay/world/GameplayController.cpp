/*
 * Takes a run through its phases: Idle, Loading, Running and back to Idle. StartRun() stores the
 * request and the loadout, Update() begins loading the assets and calls Start() when they are
 * ready, and End() settles the run and tells the screens. Update() must be called once per frame,
 * as it drives the loading, the world and the clearing of the finished world. The world object is
 * reused by later runs, so GetWorld() goes by the phase and not by the pointer.
 */
#include "game/gameplay/world/GameplayController.h"

#include "engine/core/Log.h"
#include "game/defs/DefGameMode.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunAssets.h"
#include "game/gameplay/world/RunScore.h"
#include "game/gameplay/world/RunSettlement.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Gives players of the clip some things that normally take time to earn.
void EquipForClip()
{
    // Only a level below 0 is raised, to 0, so what the player has already reached is kept.
    for (const char* id : {"magnet", "gemology", "critic"})
        if (const DefPowerup* powerup = GetDefs<DefPowerup>().FindById(id);
            GetProfile()->powerups.GetLevel(powerup) < 0)
            GetProfile()->powerups.SetLevel(powerup, 0);
    for (const char* id : {"cooler", "topsy"})
        if (const DefWowMoment* ride = GetDefs<DefWowMoment>().FindById(id);
            GetProfile()->wowMoments.GetLevel(ride) < 0)
            GetProfile()->wowMoments.SetLevel(ride, 0);
    GetProfile()->RequestSave();
}

void KeepRandomSkins(const Loadout& loadout, Wardrobe& wardrobe)
{
    // A skin that differs from the one chosen in the wardrobe was picked at random for this run,
    // and is remembered as such.
    if (loadout.heroSkin != wardrobe.GetHeroSkin())
        wardrobe.SetLastRandomHeroSkin(loadout.heroSkin);
    if (loadout.jetpackSkin != wardrobe.GetJetpackSkin())
        wardrobe.SetLastRandomJetpackSkin(loadout.jetpackSkin);
}

constexpr float SecondsUntilResults = 0.5f; // the world stays visible until the results screen covers it

AsciiString GetPlaceName(const RunRequest& request)
{
    if (request.gameMode)
        return request.gameMode->GetId();
    if (request.kind == RunKind::BossRush)
        return "the boss rush";
    if (request.kind == RunKind::Endless)
        return "the endless mode";
    return request.lab ? request.lab->GetId() : AsciiString("no laboratory");
}
}

RunResults& RunResults::GetInstance() { return GameplayController::GetInstance()->GetResults(); }

GameplayController::GameplayController() : isClip(IsAppClip()), assets(std::make_unique<RunAssets>()) {}
// Defined here because the header only declares the types that the pointers own.
GameplayController::~GameplayController() = default;

void GameplayController::StartRun(const RunRequest& newRequest)
{
    // Also ignores a call from an onEnded handler, as the phase is still Running then.
    if (phase != Phase::Idle)
        return;
    request = newRequest;
    if (!request.IsInLab())
        request.lab = nullptr;
    else if (!request.lab)
        request.lab = GetDefs<DefLab>().GetStoryLab(GetProfile()->story.labIndex);
    if (isClip)
        EquipForClip();
    // Taken after EquipForClip(), so that it can include the gifts.
    loadout = Loadout::Of(*GetProfile());
    KeepRandomSkins(loadout, GetProfile()->wardrobe);
    phase = Phase::Loading;
    loadingSeconds = 0;
    // Stops the countdown of the former run, whose world is no longer drawn from here on.
    endSeconds = 0;
    onLoading();
}

void GameplayController::Start()
{
    constexpr int StepsBeforeShown = 100; // when the loading screen has faded, the hero runs in

    // Keeps the request's 0, so that playing again gives another run.
    const uint32_t seed = request.seed != 0 ? request.seed : Random::GetGlobal().Next();
    // Seeded before the world is built or stepped, so that both draw from this seed's sequence.
    Random::GetGlobal().Seed(seed);
    if (!world)
        world = std::make_unique<GameplayWorld>();
    MissionsService::GetInstance()->BeginRun({request.gameMode, request.kind == RunKind::BossRush});
    world->StartRun(request, loadout);
    revival.Reset();
    assets->LoadScenery(*world);
    // The place has been alive for a while when the player sees it, so that he doesn't wait long for the hero. It needs
    // one step at least to have something to draw, even if the display pauses it.
    for (int step = 0; step < (request.IsInLab() ? StepsBeforeShown : 1); ++step)
        world->Update(RunClock::Step);
    // Until now GetWorld() gives null, even while the world takes the steps above.
    phase = Phase::Running;
    GameSoundManager::GetInstance()->SetInRun(true);
    Log("A run starts in {0}, seed {1}", GetPlaceName(request), int64_t(seed));
    onStarted();
}

void GameplayController::End(EndReason reason)
{
    // The phase stays Running until the end is settled, so the flag keeps a nested call from
    // settling the run twice.
    if (phase != Phase::Running || std::exchange(isEnding, true))
        return;
    lastEnd = reason;
    const RunScore& score = world->GetScore();
    // Indexed by the reason, so the order has to match EndReason.
    constexpr const char* Names[] = {"won", "lost", "quit"};
    Log("The run is {0} after {1} s, with {2} points, {3} coins and {4} waves", Names[size_t(reason)],
        int(world->GetPlayTime()), score.GetPoints(), score.GetCoins(), world->GetWaves().GetCompletedWaves());
    if (!isClip)
        RunSettlement(*world, request, reason).Settle();
    GameSoundManager::GetInstance()->SetInRun(false);
    if (!isClip)
        onEnded(reason);
    // Changed after onEnded, so that its handlers can still get the world.
    phase = Phase::Idle;
    isEnding = false;
    // Set before the clip starts again, as StartRun() resets it to 0.
    endSeconds = SecondsUntilResults;
    if (isClip) // the clip has no menu
        StartRun({.kind = RunKind::Endless});
}

void GameplayController::Leave()
{
    if (isClip || !IsRunning())
        return;
    const JetpackHero* hero = world->GetHeroController();
    // A win is looked for first, because the check for a loss below is true for an outcome of Won
    // as well.
    const bool isWon =
        world->GetOutcome() == RunOutcome::Won || world->GetWaves().GetBossRush().HasWon() || (hero && hero->HasWon());
    const bool isLost = world->GetOutcome() != RunOutcome::Running || (hero && hero->IsDead());
    End(isWon ? EndReason::Win : isLost ? EndReason::Die : EndReason::Quit);
}

Vector2 GameplayController::GetListener() const
{
    const GameEntity* hero = IsRunning() ? world->GetHero() : nullptr;
    return hero ? hero->GetPosition() : Vector2();
}

void GameplayController::Update(float seconds)
{
    constexpr float SecondsUntilCovered = 0.2f; // by the loading screen, with its hero. Then frames may take long.
    constexpr float SecondsUntilStart = 0.3f;   // at least, so that it doesn't flash
    constexpr float LongestStep = 0.05f;        // it has to be seen, however long a frame takes
    if (phase == Phase::Loading)
    {
        // Remembered before the time is added, so loading begins in one frame and the start comes
        // in a later one. At 0.05 s per frame, Begin() is called after about 0.2 s and Start() at
        // about 0.3 s, or later if the assets take longer.
        const bool wasCovered = loadingSeconds >= SecondsUntilCovered;
        loadingSeconds += std::min(seconds, LongestStep);
        if (!wasCovered && loadingSeconds >= SecondsUntilCovered)
            assets->Begin(request, loadout);
        else if (wasCovered && assets->Keep() && loadingSeconds >= SecondsUntilStart)
            Start();
    }
    else if (phase == Phase::Running)
    {
        assets->Keep();
        world->Update(seconds);
        if (!isClip) // its display ends the run when the player has seen the points
        {
            // Comes before the check for the end, which may close the run in the same frame.
            revival.Update(*world, seconds);
            EndWhenFinished();
        }
    }
    else if (endSeconds > 0 && (endSeconds -= seconds) <= 0)
    {
        // Happens once: the countdown is at or below 0 from now on, and this branch is skipped
        // until another run ends.
        world->Clear();
        GameSoundManager::GetInstance()->FlushSoundCache();
    }
}

void GameplayController::KeepAssets() { assets->Keep(); }

void GameplayController::EndWhenFinished()
{
    // A game mode may still play its last entity after the outcome is known, so the outcome alone
    // doesn't end it.
    if (!request.IsInLab() && !world->IsGameModeComplete())
        return;
    // The boss rush has its own result, which goes before the world's outcome. An outcome other
    // than Won counts as a loss, a time-out too.
    const BossRush::Status rush = world->GetWaves().GetBossRush().GetStatus();
    if (rush == BossRush::Status::Won || rush == BossRush::Status::Lost)
        End(rush == BossRush::Status::Won ? EndReason::Win : EndReason::Die);
    else if (world->GetOutcome() != RunOutcome::Running)
        End(world->GetOutcome() == RunOutcome::Won ? EndReason::Win : EndReason::Die);
}

void GameplayController::Render()
{
    if (phase == Phase::Running || endSeconds > 0)
        world->Render();
}

void GameplayController::LogBehaviors()
{
    if (!GetWorld())
        return;
    world->recordsBehaviors = true;
    for (const auto& entity : world->GetEntities())
        if (entity->GetController())
            entity->GetController()->LogTasks();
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
        world->GetHeroController()->GetWeapon().shootMode = mode;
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
