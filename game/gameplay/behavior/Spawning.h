#pragma once

#include "game/defs/DefTaskSettings.h"

#include <optional>

namespace Tavrel
{
class BehaviorController;
class GameEntity;

// An entity to spawn, and how it relates to its spawner.
struct SpawnOrder
{
    const DefEntity* entity = nullptr;
    const DefCoinPattern* coinPattern = nullptr;
    AsciiString pivot; // a bone or another point of the spawner
    Vector2 offset;
    std::optional<Vector2> viewPosition; // instead of the pivot
    std::optional<float> rotation;       // radians
    bool isShot = false;
    bool diesWithSpawner = false;
    bool isTarget = false; // the wave waits until the hero has shot it
};
GameEntity* Spawn(BehaviorController& spawner, const SpawnOrder& order); // null if the order names no entity
}
