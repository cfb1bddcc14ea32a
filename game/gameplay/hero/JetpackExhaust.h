/*
 * Ties a set of flame layers and a burning sound to one hero, whom it refers to but doesn't own.
 */
#pragma once

#include "game/gameplay/hero/ExhaustLayer.h"

namespace Tavrel
{
class JetpackHero;

// A jetpack's flame and sounds.
class JetpackExhaust
{
public:
    explicit JetpackExhaust(JetpackHero& hero);

    void Update(float seconds); // once per step

private:
    void MakeLayers();
    void PlaySounds(bool isBurning);

    JetpackHero& hero;
    std::vector<std::unique_ptr<ExhaustLayer>> layers;
    bool isUpsideDown = false;
    bool wasBurning = false;
    int loopSound = 0;
};
}
