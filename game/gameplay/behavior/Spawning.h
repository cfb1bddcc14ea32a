#pragma once

#include "game/defs/DefTaskSettings.h"

#include <optional>

namespace Tavrel
{
class BehaviorController;
class GameEntity;

// What a task or an action wants to bring into the world, and how it belongs to the entity that does so.
struct SpawnOrder
{
    const DefEntity* entity = nullptr;
    const DefCoinPattern* coinPattern = nullptr;
    AsciiString pivot; // a bone, or a point that the entity knows
    Vector2 offset;
    std::optional<Vector2> viewPosition; // in place of the pivot
    std::optional<float> rotation;       // radians
    bool isShot = false;
    bool diesWithSpawner = false;
    bool isTarget = false; // for the hero; the wave lasts as long as it lives
};
GameEntity* Spawn(BehaviorController& spawner, const SpawnOrder& order); // null when there was no entity to spawn
}
