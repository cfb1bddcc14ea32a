/*
 * Runs several timers side by side and spawns a passing entity whenever one of them comes due.
 * Rebuild sets up the spawners that suit the kind of run, Update moves the timers on, and
 * OnWaveFinished feeds the spawners that count waves. The spawners share one short pause, so two
 * of them do not fire in the same step, while event tokens and stickers keep pauses of their own.
 * The spawners' seconds and both gift timers stand still while IsBlocked holds.
 */
#include "game/gameplay/waves/ItemSpawnerSet.h"

#include "game/defs/DefEvent.h"
#include "game/defs/DefSticker.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
namespace
{
float DrawStickerPause(int points)
{
    const MetaTables& tables = *GetMetaTables();
    // The points are scaled before the lookup and cut to a whole number: a factor of 0.5 and 301
    // points ask the table about 150.
    return float(tables.DrawStickerPause(int(tables.currencyEndless.stickiesFactor * float(points))));
}
}

ItemSpawnerSet::Spawner::Spawner(const DefItemSpawner& definition) : definition(&definition)
{
    for (const DefRef<DefEntity>& entity : definition.entities)
        if (entity)
            entities.Add(entity.Get(), {}, 1);
    // Drawn once, since the limit holds for the whole run, while the thresholds are drawn again
    // after each spawn.
    most = Random::GetGlobal().NextBetween(definition.maxPerRunMin, definition.maxPerRunMax);
    DrawThresholds();
}

void ItemSpawnerSet::Spawner::DrawThresholds()
{
    Random& random = Random::GetGlobal();
    waves = 0;
    time = 0;
    waveThreshold = random.NextBetween(definition->numWavesMin, definition->numWavesMax);
    timeThreshold = random.NextBetween(definition->timeMin, definition->timeMax);
    progressThreshold = random.NextBetween(definition->labPercentMin, definition->labPercentMax);
}

// Adds the seconds as a side effect, so it may be asked only once per step. LabProgress fires once
// per run at most, because progress that has passed the threshold would otherwise fire again and
// again.
bool ItemSpawnerSet::Spawner::IsDue(float seconds, int labProgress)
{
    using Limit = DefItemSpawner::MaxPerRunType;
    time += seconds;
    if (definition->maxPerRunType == Limit::None || (definition->maxPerRunType == Limit::Range && spawned >= most))
        return false;
    switch (definition->rateType)
    {
    case DefItemSpawner::RateType::WavesFinished: return waves >= waveThreshold;
    case DefItemSpawner::RateType::Time: return time >= timeThreshold;
    case DefItemSpawner::RateType::LabProgress: return labProgress >= progressThreshold && spawned == 0;
    }
    return false;
}

void ItemSpawnerSet::Rebuild()
{
    spawners.clear();
    pause = 0;
    if (!world.IsInLab())
        return;
    tokenPause = GetDefs<DefEvent>().spawnFlyingCurrencyTime;
    stickerPause = DrawStickerPause(0);
    const bool isEndless = world.GetKind() == RunKind::Endless;
    for (const DefItemSpawner& definition : GetDefs<DefItemSpawner>())
        if (isEndless == (definition.gameMode == DefItemSpawner::GameMode::Endless))
            spawners.emplace(spawners.begin(), definition);
}

void ItemSpawnerSet::OnWaveFinished()
{
    for (Spawner& spawner : spawners)
        ++spawner.waves;
}

bool ItemSpawnerSet::IsBlocked() const
{
    const JetpackHero* hero = world.GetHeroController();
    const WaveDirector& waves = world.GetWaves();
    return !hero || !hero->AcceptsWaves() || waves.IsBossFight() || waves.IsPreBossWave() || waves.GetWowMoment() ||
           (waves.GetCurrent() && waves.GetCurrent()->opensWowMoment) ||
           (waves.GetLab() && !waves.GetLab()->allowsItemSpawner);
}

void ItemSpawnerSet::Update(float seconds)
{
    constexpr float ShortestPause = 0.125f;
    pause -= seconds;
    if (IsBlocked())
    {
        pause = std::max(pause, ShortestPause);
        return;
    }
    UpdateGifts(seconds);
    if (pause > 0)
        return;
    const int progress = world.GetScore().GetLabProgress();
    const auto due = std::find_if(spawners.begin(), spawners.end(),
                                  [&](Spawner& spawner) { return spawner.IsDue(seconds, progress); });
    if (due == spawners.end())
        return;
    ++due->spawned;
    due->DrawThresholds();
    Spawn(due->entities.Draw().value_or(nullptr));
    pause = ShortestPause;
    // Behind the others it is asked last next time, so frequent spawners do not crowd out the
    // rest: A, B, C becomes A, C, B after B. This must stay the last step, as due may then point
    // to another spawner.
    std::rotate(due, due + 1, spawners.end());
}
void ItemSpawnerSet::UpdateGifts(float seconds)
{
    const RunScore& score = world.GetScore();
    const DefEvent* event = world.GetLoadout().event;
    // The token timer runs only with an event that has an entity, and starts again even when the
    // limit is reached.
    if (event && event->spawnFlyingEntity && (tokenPause -= seconds) <= 0)
    {
        tokenPause = GetDefs<DefEvent>().spawnFlyingCurrencyTime;
        if (score.GetPickups(RunScore::Pickup::EventCurrency) < world.GetLoadout().eventTokens)
            Spawn(event->spawnFlyingEntity.Get());
    }
    // A drawn pause of zero or less switches the stickers off until the next Rebuild.
    if (world.GetKind() == RunKind::Endless && stickerPause > 0 && (stickerPause -= seconds) <= 0)
    {
        stickerPause = DrawStickerPause(score.GetPoints());
        if (score.GetPickups(RunScore::Pickup::Sticker) < world.GetLoadout().stickers)
            Spawn(GetDefs<DefSticker>().stickyLootEntity.Get());
    }
}

// Just off screen, unless the entity has its own position.
void ItemSpawnerSet::Spawn(const DefEntity* definition)
{
    constexpr float Reach = 100; // from the middle, up and down
    GameEntity* entity = world.Spawn(definition, EntityKind::Run);
    if (!entity)
        return;
    const Vector2 own = entity->GetPosition();
    entity->SetPosition(
        {definition->world.setsPositionX ? world.GetView().GetRightEdge() + definition->sprite.bboxSize.x : own.x,
         definition->world.setsPositionY ? Random::GetGlobal().NextBetween(-Reach, Reach) : own.y});
}
}
