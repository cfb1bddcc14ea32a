/*
 * Moves a flying body by one step: forward speed first, since it scales thrust and gravity, then
 * vertical speed, the clamped position and contact with floor or ceiling. Y grows downwards, so
 * thrust subtracts.
 */
#include "game/gameplay/hero/JetpackFlight.h"

#include "game/gameplay/world/WorldView.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
float JetpackFlight::GetTimeScale(const Settings& settings, float speed, float seconds)
{
    // At velocityBase, a sixtieth of a second gives 1. With the default settings, twice that speed
    // (6.6) gives 1 + 0.5 * (2 - 1) = 1.5.
    return seconds * 60 * (1 + settings.velocityScalar * (speed / settings.velocityBase - 1));
}

void JetpackFlight::Step(const Settings& settings, bool isThrusting, float halfHeight, const WorldView& view,
                         float seconds)
{
    constexpr float Drag = 0.98f;
    constexpr float MinBounce = 4;
    velocity.x = velocity.x * settings.inertia + settings.targetSpeed * (1 - settings.inertia);
    const float scale = GetTimeScale(settings, velocity.x, seconds);
    if (isThrusting)
    {
        velocity.y -= scale * settings.thrust;
        isHeld = false;
    }
    if (velocity.y < 0)
        fallStart = position.y;
    if (!isHeld)
        velocity.y += scale * settings.gravity;
    velocity.y *= std::pow(Drag, seconds * 60);

    const Vector2 wanted = position + velocity * (seconds * 60);
    position = view.ClampToBounds(wanted, halfHeight);
    // A large vertical correction counts as hitting a wall: at speed 5, one above 7 turns him back
    // at -5; at speed 2, one above 2.8 gives -4.
    if (settings.bouncesOff && velocity.x > 0 && std::abs(wanted.y - position.y) > 1.4f * velocity.x)
        velocity.x = -std::max(velocity.x, MinBounce);

    const bool isOnFloor = position.y + halfHeight >= view.GetFloorAt(position);
    const bool isAtCeiling = position.y - halfHeight <= view.GetCeilingAt(position);
    // Stops him only while he presses against the surface. On leaving the floor his y is already
    // less than at the last contact, so he keeps his upward speed.
    if ((isOnFloor && position.y >= lastContact) || (isAtCeiling && position.y <= lastContact))
        velocity.y = 0;
    if (isOnFloor || isAtCeiling)
        lastContact = position.y;
}
}
