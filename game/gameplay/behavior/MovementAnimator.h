#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefTaskSettings.h"

#include <span>

namespace Tavrel
{
class BehaviorController;

// Turns floating things the way they move: plays the animation whose direction is nearest.
class MovementAnimator
{
public:
    using Animation = AnimsSettings::Animation; // angles are in degrees, clockwise from straight up

    static std::span<const Animation> GetUsualNames();

    // Once per step. Inertia ignores short turns. Right after a shot it prefers the animation's "_shoot" version.
    void Update(BehaviorController& controller, std::span<const Animation> animations, bool usesInertia,
                bool hasShootAnim);

private:
    Vector2 velocity;
};
}
