/*
 * Plays the waves of a run one after another and keeps the state that its helpers share. In each
 * Update the chooser may fill the queue, a wave is taken from its front into current, and PlayWave
 * moves it on until it is over. EndWave then reports it to the points, the difficulty and the
 * hero, whereas LeaveWave alone drops it without counting. Enemies are remembered by serial in
 * tracked and boss, not by pointer, and looked up each time, because they can vanish between
 * steps. A null current means that no wave is playing.
 */
#include "game/gameplay/waves/WaveDirector.h"

#include "game/defs/DefGameMode.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/ItemSpawnerSet.h"
#include "game/gameplay/waves/Population.h"
#include "game/gameplay/waves/WaveChooser.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WavePlayer.h"
#include "game/gameplay/waves/WavePoints.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
WaveDirector::WaveDirector(GameplayWorld& world)
    : world(world), player(std::make_unique<WavePlayer>(world, *this)), points(std::make_unique<WavePoints>(world)),
      difficulty(std::make_unique<WaveDifficulty>(world, *this)), chooser(std::make_unique<WaveChooser>(world, *this)),
      population(std::make_unique<Population>(world)), ride(std::make_unique<WowRide>(world, *this)),
      endless(std::make_unique<EndlessRotation>(world, *this)), bossRush(std::make_unique<BossRush>(world, *this))
{
}

WaveDirector::~WaveDirector() = default;

// A run

void WaveDirector::SetLab(const DefLab* newLab)
{
    // The boss fight and the tracked enemies go first, because AbortWave would keep the present
    // wave going for them. The counters follow it, since dropping a wave changes some of them.
    isBossFight = false;
    tracked.clear();
    AbortWave();
    lab = newLab;
    wasFight = false;
    hold = 0;
    completedWaves = boss = 0;
    wavesSinceBackground = 0;
    wavesOfBackground = lab && lab->backgroundDefault ? lab->backgroundDefault->wavesDuration : 1;
    points->EndExtra();
    ride->Begin();
    // The rotation comes before the difficulty, which asks it for the tier in endless runs, and
    // the difficulty before the chooser, which reads its step.
    endless->Begin();
    difficulty->Begin();
    chooser->Begin();
    bossRush->Begin();
    world.GetItemSpawners().Rebuild();
    world.GetBackground().StartLab(lab.Get());
    population->Begin(lab.Get());
}

// Within a run: the difficulty and the count of completed waves go on, and only the bags and the
// background follow the new laboratory.
void WaveDirector::ChangeLab(const DefLab* newLab)
{
    AbortWave();
    lab = newLab;
    chooser->BuildBags();
    ChangeBackground(true);
}

void WaveDirector::Update(float seconds)
{
    if (world.IsFrozen())
        return;
    std::erase_if(tracked, [this](int serial) { return !world.Find(serial); });
    if (hold <= 0)
        population->LayFirstCoins();
    population->Update(seconds);
    points->Update(seconds);
    ride->Update(seconds);
    endless->Update(seconds);
    bossRush->Update(seconds);

    const JetpackHero* hero = world.GetHeroController();
    const bool canGoOn = hero && hero->AcceptsWaves() && (!world.GetGameMode() || world.IsLogicStarted());
    if (canGoOn && hold <= 0 && world.GetOutcome() == RunOutcome::Running)
        chooser->QueueNext();
    // A loop, because a wave without a definition is dropped at once and the next one should take
    // its place in the same step.
    while (canGoOn && !current && !queue.empty()) // queued waves wait for the hero
    {
        current = std::move(queue.front());
        queue.pop_front();
        BeginWave();
    }
    if (current)
        PlayWave(seconds, canGoOn);
    hold = std::max(hold - seconds, 0.0f);
}

// The present wave

void WaveDirector::BeginWave()
{
    if (!current->wave)
    {
        LeaveWave();
        return;
    }
    WavePlayer::Begin(*current);
    if (current->isBoss)
    {
        isBossFight = true;
        if (world.GetKind() != RunKind::Endless && lab)
            GameSoundManager::GetInstance()->PlayMusicDef(lab->bossMusic.Get());
    }
    const bool isGreatEnemyComing = (current->isBoss && !endless->IsPinata()) || IsMinibossWave();
    if (HudControl* display = HudControl::GetInstance(); display && isGreatEnemyComing)
        display->Blink();
    ChangeBackground(false);
    if (!GetWowMoment())
        points->Begin(*current);
    chooser->OnWaveBegins(*current);
}

void WaveDirector::PlayWave(float seconds, bool canGoOn)
{
    WaveInstance& wave = *current;
    const bool isOut = player->Play(wave, seconds);
    wave.time += seconds;
    // Once met, the condition stays met. It is asked only when the player reports the wave as out,
    // since before the first spawn there would be no entity to fail it.
    wave.isFinished |= isOut && IsFinishConditionMet();
    const bool isBeaten = IsBossBeaten();
    // Judged before the time below is added. With a wait of 1 second and steps of 0.25, the wave
    // ends in the fourth step after the one that finished it; with no wait, in that same step.
    const bool isOver = isBeaten || !canGoOn || (wave.isFinished && wave.timeSinceFinished >= GetTimeAfterCondition());
    if (wave.isFinished)
        wave.timeSinceFinished += seconds;
    // A miniboss or boss wave stays until its tracked enemies are gone, even if its time is up or
    // the hero has died. A beaten boss need not vanish first.
    const bool isHeld = (wave.kind == WavesType::Miniboss || wave.isBoss) && !tracked.empty() && !isBeaten;
    if (!isOver || isHeld)
        return;
    if (!isBeaten && !wave.isFinished) // cut short by the hero's death
    {
        wave.counts = false;
        points->Cancel();
    }
    EndWave();
}

bool WaveDirector::IsFinishConditionMet() const
{
    if (!current->wave || current->wave->finishCondition == DefWave::FinishCondition::SpawnFinished)
        return true;
    const bool areAllShown = current->wave->finishCondition == DefWave::FinishCondition::AllShownInView;
    // An entity that no longer exists does not stand in the way. One that does exist holds up the
    // wave, unless AllShownInView is asked for and it has entered the view.
    return std::none_of(current->spawned.begin(), current->spawned.end(),
                        [&](int serial)
                        {
                            const GameEntity* entity = world.Find(serial);
                            return entity && !(areAllShown && entity->HasEnteredView());
                        });
}

float WaveDirector::GetTimeAfterCondition() const
{
    if (world.GetKind() == RunKind::BossRush) // which has its own pauses
        return 0;
    // In a game mode without its own time the wave's time applies, and a power-up does not shorten
    // it, as the branch below is then not tried.
    if (const DefGameMode* gameMode = world.GetGameMode())
    {
        if (gameMode->waves.hasCustomTimeAfterCondition)
            return gameMode->waves.timeAfterCondition;
    }
    else if (world.GetPowerups().GetActive())
        return 0;
    return current->wave ? current->wave->timeAfterFinishCondition : 0;
}

void WaveDirector::EndWave()
{
    // isFinal is still needed after LeaveWave has destroyed current, so all of this is worked out
    // first.
    const bool isRiding = GetWowMoment();
    const bool isFinal = current->isBoss && world.GetKind() != RunKind::Endless;
    const DefPowerup* powerup = world.GetPowerups().GetActive();
    const bool hasCounted = current->counts && current->kind != WavesType::Coins && !isRiding &&
                            (!powerup || powerup->countsAsCompletedWaves);
    points->End();
    difficulty->OnWaveEnds(hasCounted);
    completedWaves += hasCounted;
    // An endless run goes on after its boss, so the fight is closed here. In other runs
    // isBossFight stays set until the next SetLab.
    if (current->isBoss && !isFinal)
    {
        isBossFight = false;
        endless->OnSpecialDefeated();
    }
    if (!isRiding)
        endless->OnWaveFinished();
    LeaveWave();
    world.GetItemSpawners().OnWaveFinished();
    if (JetpackHero* hero = world.GetHeroController())
        hero->OnWaveCompleted(isFinal);
}

void WaveDirector::LeaveWave()
{
    // IsFight looks at current, so it has to be asked before the reset.
    wasFight = IsFight();
    current.reset();
    points->Cancel();
    ++wavesSinceBackground;
}

void WaveDirector::AbortWave()
{
    // A boss fight or a miniboss who is still alive is carried on; only what is queued behind it
    // is dropped.
    const bool goesOn = isBossFight || (IsMinibossWave() && HasLivingTargets());
    const bool isMinibossWaiting =
        std::any_of(queue.begin(), queue.end(), [](const auto& wave) { return wave->kind == WavesType::Miniboss; });
    // The chooser marks the miniboss as done when it queues him, so dropping his wave has to undo
    // that, or he would not come again in this run.
    if (isMinibossWaiting || (IsMinibossWave() && !goesOn && !current->isFinished))
        chooser->PostponeMiniboss();
    queue.clear();
    if (current && !goesOn)
        LeaveWave();
}

void WaveDirector::ChangeBackground(bool isForced)
{
    if (world.GetKind() == RunKind::BossRush || !lab)
        return;
    const bool isBoss = current && current->isBoss;
    const DefWowMoment* moment = GetWowMoment();
    // Normally a background lasts for its number of waves: with 3, the change comes once three
    // waves have been left. A boss, a ride or the approach of the boss cuts it short.
    if (!isForced && !isBoss && !moment && wavesSinceBackground < wavesOfBackground && !IsBossDue())
        return;
    const DefWowSkin* skin = moment ? world.GetLoadout().GetSkin(*moment) : nullptr;
    if (const std::optional<int> waves = world.GetBackground().ChangeTo(lab.Get(), isBoss, skin))
        wavesOfBackground = *waves;
    wavesSinceBackground = 0;
}

// State

const DefWowMoment* WaveDirector::GetWowMoment() const { return ride->Get(); }

bool WaveDirector::IsBossFight() const
{
    const DefGameMode* gameMode = world.GetGameMode();
    return isBossFight || (gameMode && gameMode->IsChallenge() && gameMode->showsBossHealth && current);
}

bool WaveDirector::HasPlayedAll() const { return chooser->HasBegun() && IsIdle(); }

bool WaveDirector::IsFight() const
{
    if (!current) // game modes have one fight after another, and the hero keeps his weapon in hand
        return wasFight && world.GetGameMode();
    if (current->kind != WavesType::Shoot && current->kind != WavesType::Miniboss)
        return false;
    // An ordinary shooting wave is a fight until it is left. With a boss or miniboss the fight is
    // over as soon as the wave is finished, even if the wave is still held.
    return (current->kind != WavesType::Miniboss && !IsBossFight()) || current->timeSinceFinished <= 0;
}

bool WaveDirector::IsBossBeaten() const
{
    // A boss of 0 means that none has appeared yet, and entries left in drawn or elements keep him
    // from being counted as beaten too early.
    if (!world.IsStoryRun() || !current || !current->isBoss || !boss || !current->drawn.empty() ||
        !current->elements.empty())
        return false;
    return !HasLivingTargets();
}

bool WaveDirector::HasLivingTargets() const
{
    return std::any_of(tracked.begin(), tracked.end(),
                       [this](int serial)
                       {
                           const GameEntity* entity = world.Find(serial);
                           return entity && entity->IsAlive();
                       });
}

bool WaveDirector::IsBossDue() const
{
    // Adds the budget of the present wave: 900 points and a budget of 150 pass a limit of 1000, so
    // the background can change before the boss is queued.
    return lab && current && float(world.GetScore().GetPoints()) + points->GetBudget() >= float(lab->bossKudos);
}

bool WaveDirector::IsShootingIgnored() const
{
    return current && current->wave && current->time < current->wave->timeToIgnoreShoot;
}

bool WaveDirector::HasTargetsAhead() const
{
    const GameEntity* hero = world.GetHero();
    return hero && std::any_of(tracked.begin(), tracked.end(),
                               [&](int serial)
                               {
                                   const GameEntity* entity = world.Find(serial);
                                   return entity && entity->IsAlive() &&
                                          entity->GetPosition().x >= hero->GetPosition().x;
                               });
}

bool WaveDirector::HasLivingEnemies() const
{
    const auto isEnemy = [this](int serial)
    {
        const GameEntity* entity = world.Find(serial);
        return entity && entity->GetDefinition() && entity->GetDefinition()->health;
    };
    return std::any_of(tracked.begin(), tracked.end(), isEnemy) ||
           (current && std::any_of(current->spawned.begin(), current->spawned.end(), isEnemy));
}

GameEntity* WaveDirector::GetBoss() const { return boss ? world.Find(boss) : nullptr; }

bool WaveDirector::HasBossBar() const
{
    if (!GetBoss())
        return false;
    if (world.GetKind() == RunKind::BossRush)
        return bossRush->GetBoss() && bossRush->GetBoss()->hasBigLifeBar;
    if (!IsBossFight())
        return false;
    if (const DefGameMode* mode = world.GetGameMode())
        return mode->showsBossHealth;
    if (world.GetKind() == RunKind::Endless)
        return endless->IsAgainstBoss();
    return lab && lab->hasBossHealthBar;
}

int WaveDirector::GetMinibossPercent() const { return chooser->GetMinibossPercent(); }

// Changes

void WaveDirector::Queue(WaveInstance wave) { queue.push_back(std::make_unique<WaveInstance>(std::move(wave))); }

void WaveDirector::QueueWave(const DefWave& wave, std::optional<WavesType> kind, bool replacesOthers)
{
    if (replacesOthers)
        queue.clear();
    Queue({.wave = &wave, .kind = kind});
}

void WaveDirector::Track(const GameEntity& entity) { tracked.push_back(entity.GetSerial()); }

void WaveDirector::Adopt(const GameEntity& entity, const WaveInstance& wave)
{
    if (wave.kind == WavesType::Shoot || wave.kind == WavesType::Miniboss)
        Track(entity);
    const DefEntity* definition = entity.GetDefinition();
    if (!definition || !definition->health)
        return;
    // The first entity with health becomes the boss, and the later ones are watched for points.
    // Once he no longer exists, the next to arrive takes his place.
    if ((IsBossFight() || world.GetKind() == RunKind::BossRush) && !GetBoss())
        boss = entity.GetSerial();
    else
        points->Watch(entity);
}

void WaveDirector::SpawnCoins(const DefCoinPattern& pattern, Vector2 position, bool belongsToWave)
{
    player->SpawnCoins(pattern, position, belongsToWave ? current.get() : nullptr);
}

void WaveDirector::OnPowerupChanged(const DefPowerup* ended, const DefPowerup* started)
{
    if (ended && !GetWowMoment()) // a ride ends the power-up, and pays points itself
        points->EndExtra();
    if (!started)
        return;
    // A wave during which a power-up starts does not count as completed.
    if (current)
        current->counts = false;
    if (!GetWowMoment())
        points->BeginExtra(started->kudosPercent, world.GetPowerups().GetDuration());
}

// Music

const DefMusicTrack* WaveDirector::GetMusic() const
{
    // The first that has a track wins: power-up, game mode, boss rush, then laboratory.
    if (const DefPowerup* powerup = world.GetPowerups().GetActive(); powerup && powerup->music)
        return powerup->music.Get();
    if (const DefGameMode* gameMode = world.GetGameMode(); gameMode && gameMode->world.music)
        return gameMode->world.music.Get();
    if (world.GetKind() == RunKind::BossRush && GetDefs<DefBossRushBoss>().startMusic)
        return GetDefs<DefBossRushBoss>().startMusic.Get();
    return lab ? lab->music.Get() : nullptr;
}

void WaveDirector::StartMusic() { GameSoundManager::GetInstance()->PlayMusicDef(GetMusic()); }

void WaveDirector::ContinueMusic() { GameSoundManager::GetInstance()->ContinueMusicDef(GetMusic()); }

float WaveDirector::PlayEndMusic()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    if (!labs.musicEnd)
        return 0;
    GameSoundManager::GetInstance()->PlayMusicDef(labs.musicEnd.Get());
    return labs.musicEndSoundCueTime;
}
}
