#pragma once

#include "game/gameplay/hero/ExhaustLayer.h"

namespace Tavrel
{
class JetpackHero;

// What is seen and heard of a jetpack that burns.
class JetpackExhaust
{
public:
    explicit JetpackExhaust(JetpackHero& hero);

    void Update(float seconds); // once a step

private:
    void PlaySounds(bool isBurning);

    JetpackHero& hero;
    std::vector<std::unique_ptr<ExhaustLayer>> layers;
    bool wasBurning = false;
    int loopSound = 0;
};
}
