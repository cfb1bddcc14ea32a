/*
 * Draws entities from a bag filled by the laboratory and places them along the way. Begin fills
 * the bag and sets out the first four at once; after that Update brings in one at a time from
 * beyond the right edge. The first coins are laid separately, and Begin must run before them, as
 * it decides whether they are still due.
 */
#include "game/gameplay/waves/Population.h"

#include "game/defs/DefCoinPattern.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"

namespace Tavrel
{
void Population::Begin(const DefLab* lab)
{
    constexpr int AtTheStart = 4;
    constexpr float FirstPlace = 240;
    constexpr float FirstPause = 4;
    staff.Reset();
    pause = FirstPause;
    areCoinsLaid = !lab;
    if (!lab)
        return;
    for (const DefRef<DefEntity>& entity : lab->populationEntities)
        if (entity)
            staff.Add(entity.Get(), {}, 1);
    // Four with random gaps of 200 to 320: the first at 240, the last somewhere from 840 to 1200.
    Spawn(AtTheStart, FirstPlace);
}

void Population::Update(float seconds)
{
    constexpr float OutOfSight = 100;
    const WaveDirector& waves = world.GetWaves();
    const JetpackHero* hero = world.GetHeroController();
    const bool isQuiet = waves.IsPreBossWave() || waves.IsMinibossWave() || waves.IsBossFight() || waves.GetWowMoment();
    // The pause is lowered last in this chain, so it stands still during quiet waves and after the
    // hero's death.
    if (staff.IsEmpty() || isQuiet || !hero || hero->IsDead() || (pause -= seconds) > 0)
        return;
    Random& random = Random::GetGlobal();
    pause = random.NextBetween(2.5f, 6.0f);
    Spawn(1, world.GetView().GetRightEdge() + OutOfSight + random.NextBetween(0.0f, 40.0f));
}

// Coins for the seconds before the first wave.
void Population::LayFirstCoins()
{
    struct Place
    {
        const char* pattern;
        Vector2 position;
    };
    constexpr Place Places[] = {{"line", {250, WorldView::Floor}}, {"arc", {760, 0}}, {"purse", {1230, -60}}};
    if (std::exchange(areCoinsLaid, true))
        return;
    for (const Place& place : Places)
        if (const DefCoinPattern* pattern = GetDefs<DefCoinPattern>().FindById(place.pattern))
            world.GetWaves().SpawnCoins(*pattern, place.position, false);
}

void Population::Spawn(int count, float x)
{
    for (int i = 0; i < count && !staff.IsEmpty(); ++i)
    {
        world.Spawn(staff.Draw().value_or(nullptr), EntityKind::Run, {x, 0});
        x += Random::GetGlobal().NextBetween(200.0f, 320.0f); // they look better alone
    }
}
}
