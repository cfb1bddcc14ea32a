#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefTaskSettings.h"

#include <span>

namespace Tavrel
{
class BehaviorController;

// Lets something that floats turn towards where it goes: of some animations, each for a direction, the nearest plays.
class MovementAnimator
{
public:
    using Animation = AnimsSettings::Animation; // its angle in degrees, clockwise from straight up

    static std::span<const Animation> GetUsualNames();

    // Once a step. With inertia short turns don't count; right after a shot the animation's "_shoot" plays if there is
    // one.
    void Update(BehaviorController& controller, std::span<const Animation> animations, bool usesInertia,
                bool hasShootAnim);

private:
    Vector2 way;
};
}
