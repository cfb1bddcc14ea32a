/*
 * Carries out a spawn order on behalf of a behaviour. The child is created at its pivot first, and
 * the order's other wishes are then applied to it.
 */
#include "game/gameplay/behavior/Spawning.h"

#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
GameEntity* Spawn(BehaviorController& spawner, const SpawnOrder& order)
{
    GameEntity& owner = spawner.GetEntity();
    // Coins don't depend on the entity, so they appear even if none is born.
    if (order.coinPattern)
        spawner.GetWorld().GetWaves().SpawnCoins(*order.coinPattern, owner.GetPosition(), false);
    GameEntity* born = owner.SpawnChild(order.entity, owner.GetKind(), order.pivot, order.offset);
    if (!born)
        return nullptr;
    // Replaces the place that the pivot and offset gave.
    if (order.viewPosition)
        born->SetPositionIn(Coordinates::View, *order.viewPosition);
    if (order.rotation)
        born->SetRotation(*order.rotation);
    born->diesWithParent = order.diesWithSpawner;
    born->growsIntoView = order.diesWithSpawner && order.pivot.IsEmpty(); // a boss's attack that is suddenly in the air
    if (order.isTarget)
        spawner.GetWorld().GetWaves().Track(*born);
    // Only a shot that was really born restarts the idle time, which MovementAnimator reads to
    // choose shooting animations.
    if (order.isShot)
        spawner.ResetIdleTime();
    return born;
}
}
