#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefControlScheme.h"

#include <optional>

namespace Tavrel
{
class JetpackHero;

// Moves the hero on the screen if the controls allow that: a finger drags him, or a stick pushes him.
class HeroSteering
{
public:
    explicit HeroSteering(JetpackHero& hero) : hero(hero) {}

    void Update(float seconds);
    void Stop(); // the camera moves back to its normal place

    bool IsBy(DefControlScheme::Type type) const; // with the present controls
    bool HasFingerMoved() const;                  // a moment ago

    // Set by the display
    std::optional<Vector2> finger; // in world units, from the camera
    Vector2 stick;                 // -1 to 1; zero while untouched

private:
    void FollowFinger(const DefControlScheme& scheme);
    void FollowStick(const ControlVirtualStick& settings);
    void Move(Vector2 movement);

    JetpackHero& hero;
    bool isActive = false;
    std::optional<Vector2> lastFinger;
    float idleTime = 0; // since the finger last moved
    Vector2 momentum;   // left over from dragging
    float stickSpeed = 0;
};
}
