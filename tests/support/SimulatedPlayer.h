#pragma once

#include "engine/core/Random.h"
#include "engine/core/Vector.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;
}

// Plays runs with one finger, like a person: it only knows what is on the screen, and needs a moment to react.
class SimulatedPlayer
{
public:
    ~SimulatedPlayer() { Hold(false); }

    void Update(const Tavrel::GameplayWorld& world); // once a frame

    struct Skill
    {
        int framesToReact = 24;
        float misjudgement = 0.5f; // random error when estimating speeds
        int framesToMove = 0;      // between a decision and the finger
        float slip = 0;            // random error of the height that he flies to
    };
    Skill skill;

private:
    struct Sight
    {
        Tavrel::Vector2 position; // relative to the hero
        Tavrel::Vector2 velocity; // relative to the hero, per second
        Tavrel::Vector2 reach;    // the distance at which they touch
        bool hurts;
        bool isTarget;
    };
    void Look(const Tavrel::GameplayWorld& world);
    float Judge(float height, const Tavrel::GameplayWorld& world) const; // what flying there leads to
    void Hold(bool isHeld);

    Tavrel::Random random{1}; // separate, so that it doesn't affect the run
    std::vector<Sight> sights;
    float target = 0;
    float nextTarget = 0;
    int framesUntilLook = 0;
    int framesUntilMove = 0;
    bool isHolding = false;
};
