#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefLoot.h"

namespace Tavrel
{
class GameEntity;
class GameplayWorld;

// What falls out of things: now and then out of the enemies, and where an entity goes away that has something to leave.
class RunLoot
{
public:
    explicit RunLoot(GameplayWorld& world) : world(world) {}
    void Reset();
    void Update(); // once a step

    void Advance(GameEntity& source, float seconds); // a popped enemy brings the next loot nearer, and may drop it
    void Drop(Vector2 position, const DefLoot& loot);
    void DropWhenGone(const GameEntity& entity, const DefLoot& loot);

private:
    struct Pending
    {
        int serial;
        DefRef<DefLoot> loot;
        Vector2 position; // where the entity was last
    };

    GameplayWorld& world;
    float interval = 0;
    float elapsed = 0;
    std::vector<Pending> pending;
};
}
