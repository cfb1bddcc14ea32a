#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefLoot.h"

namespace Tavrel
{
class GameEntity;
class GameplayWorld;

// Loot: dropped by a popped enemy now and then, and by entities that leave something behind.
class RunLoot
{
public:
    explicit RunLoot(GameplayWorld& world) : world(world) {}
    void Reset();
    void Update(); // once per step

    void Advance(GameEntity& source, float seconds); // shortens the time to the next loot, which the source may drop
    void Drop(Vector2 position, const DefLoot& loot);
    void DropWhenGone(const GameEntity& entity, const DefLoot& loot);

private:
    struct Pending
    {
        int serial;
        DefRef<DefLoot> loot;
        Vector2 position; // the entity's last one
    };

    GameplayWorld& world;
    float interval = 0;
    float elapsed = 0;
    std::vector<Pending> pending;
};
}
