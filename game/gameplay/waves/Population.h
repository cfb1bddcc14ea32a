#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;

// Brings in the laboratory's staff, who walk about between the waves.
class Population
{
public:
    explicit Population(GameplayWorld& world) : world(world) {}

    void Begin(const DefLab* lab);
    void Update(float seconds);
    void LayFirstCoins(); // once per run

private:
    void Spawn(int count, float x);

    GameplayWorld& world;
    RandomBag<const DefEntity*> staff;
    float pause = 0;
    bool areCoinsLaid = false;
};
}
