#pragma once

#include "engine/core/Vector.h"

namespace Tavrel
{
class WorldView;

// How a jetpack flies: the hero's, and that of rides that have one. Speeds are in units for a sixtieth of a second.
struct JetpackFlight
{
    struct Settings
    {
        float inertia = 0.98f; // of the speed ahead
        float targetSpeed = 1;
        float thrust = 0.36f;
        float gravity = 0.15f;
        float velocityBase = 3.3f; // at this speed thrust and gravity have their own strength
        float velocityScalar = 0.5f;
        bool bouncesOff = false; // what stands in the way
    };

    void Step(const Settings& settings, bool isThrusting, float halfHeight, const WorldView& view, float seconds);
    // How much faster everything goes at this speed.
    static float GetTimeScale(const Settings& settings, float speed, float seconds);

    Vector2 position;
    Vector2 velocity;
    bool isHeld = false; // no gravity
    float fallStart = 0; // the height from which he falls
    float lastContact = 0;
};
}
