#pragma once

#include "engine/core/Vector.h"

namespace Tavrel
{
class WorldView;

// Flight physics of the hero's jetpack, and of rides that have one. Speeds are in units per sixtieth of a second.
struct JetpackFlight
{
    struct Settings
    {
        float inertia = 0.98f; // share of the forward speed that is kept
        float targetSpeed = 1;
        float thrust = 0.36f;
        float gravity = 0.15f;
        float velocityBase = 3.3f; // the speed at which thrust and gravity have their normal strength
        float velocityScalar = 0.5f;
        bool bouncesOff = false; // from obstacles
    };

    void Step(const Settings& settings, bool isThrusting, float halfHeight, const WorldView& view, float seconds);
    // How much faster vertical movement gets at this speed.
    static float GetTimeScale(const Settings& settings, float speed, float seconds);

    Vector2 position;
    Vector2 velocity;
    bool isHeld = false; // no gravity
    float fallStart = 0; // height at which the current fall began
    float lastContact = 0;
};
}
