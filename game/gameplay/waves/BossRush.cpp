/*
 * Leads a boss rush through its phases: the start, waiting for the hero, the fights, and a win or
 * loss. Update advances the phase, and within the fighting phase Fight alternates between a timed
 * rest and a boss wave queued at the WaveDirector. The director being idle again is the sign that
 * a boss is beaten. The list of bosses shrinks with each fight, so an empty list after a rest
 * means victory.
 */
#include "game/gameplay/waves/BossRush.h"

#include "engine/core/Random.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"

#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float IntroDuration = 4;
constexpr float FirstIntroDuration = 0.4f;
constexpr const char* CoinFigures[] = {"arc", "valley", "steps", "wave", "drop", "cap", "arrow", "flower"};
}

void BossRush::Begin()
{
    const DefBossRushList& settings = GetDefs<DefBossRushBoss>();
    isOn = world.GetKind() == RunKind::BossRush;
    phase = Phase::Start;
    boss = nullptr;
    bosses.clear();
    lives = settings.initialLives;
    bossesSinceLife = defeated = 0;
    isIntroStarted = isFighting = isLost = hasLifeBack = false;
    // Starts the first rest at 3.6 of 4 seconds, so the first boss comes after only 0.4. As the
    // time isn't 0, BeginIntro lays no coins for it either.
    introTime = IntroDuration - FirstIntroDuration;
    figures.Reset();
    if (!isOn)
        return;
    for (const char* id : CoinFigures)
        if (const DefCoinPattern* figure = GetDefs<DefCoinPattern>().FindById(id))
            figures.Add(figure, {}, 1);
    for (const DefBossRushBoss& each : settings)
        bosses.emplace_back(&each);
    if (settings.shufflesOrder)
        for (DefRef<DefBossRushBoss>& each : bosses)
            std::swap(each, bosses[Random::GetGlobal().NextBelow(uint32_t(bosses.size()))]);
}

void BossRush::Update(float seconds)
{
    const JetpackHero* hero = world.GetHeroController();
    if (!isOn || !hero)
        return;
    switch (phase)
    {
    case Phase::Start:
        // If no start entity appears, the hero is released right here. In both cases the next
        // phase waits until the hero accepts waves.
        if (!world.Spawn(GetDefs<DefBossRushBoss>().startEntity.Get(), EntityKind::Run))
        {
            world.ReleaseHero();
            world.StartGameModeLogic();
        }
        phase = Phase::Waiting;
        break;
    case Phase::Waiting:
        if (hero->AcceptsWaves())
            phase = Phase::Fighting;
        break;
    case Phase::Fighting:
        // Death is checked before Fight runs, so a boss that fell in the same moment has to be
        // counted here; Fight won't be called again.
        if (hero->IsDead())
        {
            if (const GameEntity* last = director.GetBoss(); isFighting && last && !last->IsAlive())
                ++defeated; // they fell together
            isLost = true;
            phase = Phase::Over;
            ShowEnd(GetDefs<DefBossRushBoss>().loseEntity);
        }
        else if (hero->AcceptsWaves())
            Fight(seconds);
        break;
    case Phase::Won:
        // The countdown comes first in the condition so that it runs in each update, whether or
        // not the game mode is complete.
        if ((lastMoment -= seconds) <= 0 && world.IsGameModeComplete())
            phase = Phase::Over;
        break;
    case Phase::Over: break;
    }
}

void BossRush::Fight(float seconds)
{
    if (isFighting && !director.IsIdle())
        return;
    // Adds 1 in the first call after a fight and 0 in the following ones, since the exchange
    // clears the flag as it reads it.
    defeated += std::exchange(isFighting, false);
    if (introTime < IntroDuration)
    {
        // Runs BeginIntro once per rest, although Fight is called throughout; BeginFight clears
        // the flag for the next one.
        if (!std::exchange(isIntroStarted, true))
            BeginIntro();
        if (!bosses.empty()) // it may take two changes, over the usual background
            world.GetBackground().ChangeToBoss(*bosses.front());
        introTime += seconds;
        return;
    }
    // The rest also takes place after the last boss, so victory is declared about four seconds
    // after that fight.
    if (!bosses.empty())
    {
        BeginFight();
        return;
    }
    phase = Phase::Won;
    lastMoment = 2; // seconds to watch the last one fall apart
    ShowEnd(GetDefs<DefBossRushBoss>().winEntity);
}

void BossRush::BeginIntro()
{
    hasLifeBack = false;
    if (bosses.empty())
        return;
    const DefBossRushList& settings = GetDefs<DefBossRushBoss>();
    // With a setting of 2, the counter stands at 0, 1 and 2 before the first three bosses, so a
    // life comes back before the third, then before the fifth. At the maximum the counter restarts
    // too, but no life is reported.
    if (bossesSinceLife >= settings.numWavesRecoverLife)
    {
        hasLifeBack = lives < settings.maxLives;
        lives = std::min(lives + 1, settings.maxLives);
        bossesSinceLife = 0;
    }
    ++bossesSinceLife;
    if (introTime == 0)
        LayCoins();
}

// Something to do until the next boss is there
void BossRush::LayCoins()
{
    constexpr int Count = 3;
    constexpr float Gap = 70;
    const WorldView& view = world.GetView();
    float x = view.GetRightEdge();
    // The check for an empty bag matters, because the result of Draw is dereferenced at once.
    // Fewer than three figures are laid if the bag runs out.
    for (int i = 0; i < Count && !figures.IsEmpty(); ++i)
    {
        const DefCoinPattern& figure = **figures.Draw();
        const float y = Random::GetGlobal().NextBetween(view.GetCeilingHeight() + 60, view.GetFloorHeight() - 100);
        director.SpawnCoins(figure, {x, y}, false);
        x += float(figure.GetWidth()) * float(GetDefs<DefCoinPattern>().coinWidth) + Gap;
    }
}

void BossRush::BeginFight()
{
    isIntroStarted = false;
    introTime = 0;
    isFighting = true;
    // Takes its own reference before the entry is erased; GetBoss goes on returning it during the
    // next rest.
    boss = bosses.front();
    bosses.erase(bosses.begin());
    if (boss->music)
        GameSoundManager::GetInstance()->PlayMusicDef(boss->music.Get());
    director.Queue({.wave = boss->wave, .kind = WavesType::Shoot});
}

void BossRush::ShowEnd(const DefRef<DefEntity>& entity)
{
    if (!world.Spawn(entity.Get(), EntityKind::Run)) // otherwise the entity ends the game mode later
        world.CompleteGameMode();
}

BossRush::Status BossRush::GetStatus() const
{
    if (!isOn)
        return Status::Off;
    // The status stays Running while the end of a won run is being watched; HasWon is already true
    // by then.
    return phase != Phase::Over ? Status::Running : isLost ? Status::Lost : Status::Won;
}

float BossRush::GetEnemyHealthFactor() const
{
    // Grows with each beaten boss: a growth of 1.2 gives 1 for the first boss, 1.2 for the second
    // and 1.44 for the third.
    return isOn ? std::pow(GetDefs<DefBossRushBoss>().healthGrowth, float(defeated)) : 1;
}

// The life is taken in any case: with 2 left the result is true, with 1 left it is false and the
// count is 0.
bool BossRush::TakeHit() { return --lives > 0; }
}
