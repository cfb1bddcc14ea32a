/*
 * Scales a visual component according to its recent movement. The change of position in a frame
 * becomes a velocity, a short history of velocities gives a smoothed velocity and acceleration,
 * and these give a wanted scale that the applied factor approaches step by step. The results go
 * into frame overrides, while history, last position and factor stay in the modifier between
 * frames.
 */
#include "engine/ui/components/UIModifierVelocitySquish.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel::VelloUI
{
namespace
{
// The effect is strongest at this velocity and acceleration, in units per second (squared)
constexpr float FullVelocity = 3500;
constexpr float FullAcceleration = 50000;
constexpr float SmoothingRate = 0.65f;                  // fraction of the distance that is covered in 1/60 s
constexpr float Weights[] = {0.6f, 0.25f, 0.1f, 0.05f}; // of the last four frames, the newest first

const RegisterComponentType<UIModifierVelocitySquish, UIModifier> registration("UIModifierVelocitySquish");

bool IsMostlyHorizontal(Vector2 v) { return std::abs(v.x) > std::abs(v.y) + 0.001f; }
float GetShare(float value, float full) { return Clamp(std::abs(value) / full, 0, 1); }
}

void UIModifierVelocitySquish::Update(float seconds)
{
    // Stored before the base class runs, because velocity and acceleration are divided by it.
    timeStep = GetTimeStep(seconds);
    UIModifier::Update(seconds);
}

// Starts from the parent's own position and scale in each frame, so that the effects don't add up.
void UIModifierVelocitySquish::ApplyToTarget(Component& target)
{
    auto* visual = GameCore::Cast<ComponentVisual>(&target);
    if (!visual)
        return;
    const Vector3 position = visual->position.GetLiveValue();
    // A new target starts from its present position, so that its distance from the former target
    // isn't taken for a fast movement.
    if (lastTarget != visual)
    {
        lastTarget = visual;
        lastPosition = position;
        factor = Vector2::One;
        hasMoved = false;
    }
    // Stays true after the first movement, so that the factor can still return to one when the
    // component stands still again.
    hasMoved |= !(position == lastPosition);
    if (!hasMoved)
        return;

    Vector2 acceleration;
    if (timeStep > 0)
    {
        AddVelocity((position - lastPosition).XY() / timeStep);
        lastPosition = position;
        acceleration = GetAcceleration();
        factor = Approach(factor, GetFactor(acceleration), SmoothingRate, timeStep);
    }
    Vector3 scale = visual->scale.GetLiveValue();
    if (squishX)
        scale.x *= factor.x;
    if (squishY)
        scale.y *= factor.y;
    visual->scale.SetFrameOverride(scale);
    if (timeStep <= 0)
        return;

    // Keeps the leading edge in place.
    Vector3 offset;
    if (accelerationSquish)
    {
        const int axis = IsMostlyHorizontal(acceleration) ? 0 : 1;
        const float shrinkage = visual->GetOriginOffset()[axis] * (1 - scale[axis]);
        offset[axis] = acceleration[axis] > 0 ? -shrinkage : shrinkage;
    }
    visual->position.SetFrameOverride(position + offset);
}

void UIModifierVelocitySquish::AddVelocity(Vector2 velocity)
{
    // Copies from the end because the ranges overlap; the oldest velocity drops out.
    std::copy_backward(velocities.begin(), velocities.end() - 1, velocities.end());
    velocities[0] = velocity;
}

Vector2 UIModifierVelocitySquish::GetAcceleration() const
{
    Vector2 sum;
    for (int i = 0; i < 4; ++i)
        sum += (velocities[i] - velocities[i + 1]) * (Weights[i] / timeStep);
    return sum;
}

Vector2 UIModifierVelocitySquish::GetSmoothVelocity() const
{
    Vector2 sum;
    for (int i = 0; i < 4; ++i)
        sum += velocities[i] * Weights[i];
    return sum;
}

Vector2 UIModifierVelocitySquish::GetFactor(Vector2 acceleration) const
{
    Vector2 wanted = Vector2::One;
    if (velocitySquish)
    {
        const Vector2 velocity = GetSmoothVelocity();
        // Speed along one axis shrinks the other: with a minScale of 0.25, 1750 units per second
        // sideways give a share of 0.5 and a height of 1 - 0.75 * 0.5 = 0.625.
        wanted.x += (minScale - 1) * GetShare(velocity.y, FullVelocity);
        wanted.y += (minScale - 1) * GetShare(velocity.x, FullVelocity);
    }
    if (accelerationSquish)
    {
        const int along = IsMostlyHorizontal(acceleration) ? 0 : 1;
        const float share = GetShare(acceleration[along], FullAcceleration);
        // Multiplies, so that both effects combine: full sideways speed and acceleration with
        // scales of 0.25 and 2 give 0.25 in x and 0.25 * 2 = 0.5 in y.
        wanted[along] *= 1 + (minScale - 1) * share;
        wanted[1 - along] *= 1 + (maxScale - 1) * share;
    }
    return wanted;
}

void UIModifierVelocitySquish::OnModifierStarted()
{
    UIModifier::OnModifierStarted();
    // Makes the next ApplyToTarget start afresh, even for the same component.
    lastTarget = nullptr;
}
}
