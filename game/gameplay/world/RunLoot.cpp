/*
 * Times the loot of a run and picks what appears. Two paths lead to Drop: Advance adds up time
 * until a random interval has passed, and Update drops what DropWhenGone has queued as soon as the
 * entity in question can't be found any more. Drop draws one variation by weight and takes its
 * substitute entities once the run's limit for that type is reached. Reset has to come before the
 * first Advance, because the interval starts at 0 and would be over at once.
 */
#include "game/gameplay/world/RunLoot.h"

#include "game/defs/MetaTables.h"
#include "game/defs/RandomBag.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The run's limit for this loot has been reached.
bool IsLimitReached(const GameplayWorld& world, RunScore& score, DefLootVariation::Type type)
{
    constexpr int GemsPerRun = 2;
    using Type = DefLootVariation::Type;
    switch (type)
    {
    case Type::Coin: return score.GetCoins() >= GetMetaTables()->currencyGeneral.coinsPerRun;
    // A loadout that doesn't drop gems has a limit of 0, so the limit counts as reached from the
    // start.
    case Type::HC:
        return score.GetPickups(RunScore::Pickup::HardCurrency) >= (world.GetLoadout().dropsGems ? GemsPerRun : 0);
    case Type::XP:
        return !world.GetLab() ||
               score.GetPickups(RunScore::Pickup::Experience) >= GetMetaTables()->GetLabBase(world.GetLab());
    case Type::Health: return world.GetHero() && world.GetHero()->GetHealth() >= world.GetHero()->GetMaxHealth();
    case Type::Other: break;
    }
    return false;
}
}

void RunLoot::Reset()
{
    pending.clear();
    elapsed = 0;
    interval = float(GetDefs<DefLab>().lootInterval.Pick());
}

void RunLoot::Advance(GameEntity& source, float seconds)
{
    const DefLabsList& labs = GetDefs<DefLab>();
    elapsed += seconds;
    if (elapsed < interval || !labs.loot || !labs.lootInterval.isEnabled)
        return;
    // The surplus is lost, so one call drops loot once at most: with an interval of 10, a jump
    // from 9 to 34 seconds still gives one drop.
    elapsed = 0;
    interval = float(labs.lootInterval.Pick());
    Drop(source.GetPosition(), *labs.loot);
}

void RunLoot::Drop(Vector2 position, const DefLoot& loot)
{
    if (world.GetGameMode())
        return;
    RandomBag<const DefLootVariation*> bag;
    for (const DefLootVariation& variation : loot.variations)
        bag.Add(&variation, {}, float(variation.weight));
    const DefLootVariation* drawn = bag.Draw().value_or(nullptr);
    if (!drawn)
        return;
    const auto& entities =
        IsLimitReached(world, world.GetScore(), drawn->type) ? drawn->entitiesMaxReached : drawn->entities;
    if (entities.empty())
        return;
    constexpr float AboveFloor = 40; // where plants and the floor's edge don't hide it
    // Smaller values are higher up. With the floor at 600, a position at 580 moves to 560, while
    // one at 300 stays.
    position.y = std::min(position.y, world.GetView().GetFloorAt(position) - AboveFloor);
    const size_t index = Random::GetGlobal().NextBelow(uint32_t(entities.size()));
    if (GameEntity* entity = world.Spawn(entities[index].Get(), EntityKind::Run, position))
        entity->isLoot = true;
}

void RunLoot::DropWhenGone(const GameEntity& entity, const DefLoot& loot)
{
    pending.push_back({entity.GetSerial(), &loot, entity.GetPosition()});
}

void RunLoot::Update()
{
    // Dropping waits until the erasure is over, since a spawn that led to DropWhenGone would
    // change the list while it is being walked.
    std::vector<Pending> due;
    std::erase_if(pending,
                  [&](Pending& each)
                  {
                      if (const GameEntity* entity = world.Find(each.serial))
                      {
                          // Kept up to date at each step, because a vanished entity can't be asked
                          // for its position.
                          each.position = entity->GetPosition();
                          return false;
                      }
                      due.push_back(each);
                      return true;
                  });
    for (const Pending& each : due)
        if (each.loot)
            Drop(each.position, *each.loot);
}
}
