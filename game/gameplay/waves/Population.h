#pragma once

#include "game/defs/DefLab.h"
#include "game/defs/RandomBag.h"

namespace Tavrel
{
class GameplayWorld;

// The staff of a laboratory, who run about while the waves come.
class Population
{
public:
    explicit Population(GameplayWorld& world) : world(world) {}

    void Begin(const DefLab* lab);
    void Update(float seconds);
    void LayFirstCoins(); // once a run

private:
    void Spawn(int count, float x);

    GameplayWorld& world;
    RandomBag<const DefEntity*> staff;
    float pause = 0;
    bool areCoinsLaid = false;
};
}
