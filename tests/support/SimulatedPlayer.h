#pragma once

#include "engine/core/Random.h"
#include "engine/core/Vector.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;
}

// Plays runs with one finger, as a person would: it knows only what is on the screen, and takes a moment to react.
class SimulatedPlayer
{
public:
    ~SimulatedPlayer() { Hold(false); }

    void Update(const Tavrel::GameplayWorld& world); // once a frame

private:
    struct Sight
    {
        Tavrel::Vector2 position; // from the hero
        Tavrel::Vector2 velocity; // likewise, a second
        Tavrel::Vector2 reach;    // at which they touch
        bool hurts;
        bool isTarget;
    };
    void Look(const Tavrel::GameplayWorld& world);
    float Judge(float height, const Tavrel::GameplayWorld& world) const; // what flying there leads to
    void Hold(bool isHeld);

    Tavrel::Random random{1}; // of his own, so that he changes nothing in the run
    std::vector<Sight> sights;
    float target = 0;
    int framesUntilLook = 0;
    bool isHolding = false;
};
