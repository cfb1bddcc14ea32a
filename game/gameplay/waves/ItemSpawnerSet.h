#pragma once

#include "game/defs/DefItemSpawner.h"

namespace Tavrel
{
class GameplayWorld;

// Things that come by beside the waves, each after so many waves or seconds, as the content says.
class ItemSpawnerSet
{
public:
    explicit ItemSpawnerSet(GameplayWorld& world) : world(world) {}

    void Rebuild();
    void Update(float seconds); // once a step
    void OnWaveFinished();

private:
    GameplayWorld& world;
};
}
