#pragma once

#include "engine/ui/components/UIModifier.h"

#include <array>

namespace Tavrel::VelloUI
{
// Squashes and stretches its parent as it moves, like a cartoon figure: thin when it is fast, flat when it speeds up or
// brakes.
class UIModifierVelocitySquish : public UIModifier
{
public:
    Property<bool> squishX{this, "squishX", true};
    Property<bool> squishY{this, "squishY", true};
    Property<bool> velocitySquish{this, "velocitySquish", true};
    Property<bool> accelerationSquish{this, "accelerationSquish", true};
    Property<float> minScale{this, "minScale", 0.25f};
    Property<float> maxScale{this, "maxScale", 2};

    void Update(float seconds) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    void AddVelocity(Vector2 velocity);
    Vector2 GetAcceleration() const;
    Vector2 GetSmoothVelocity() const;
    Vector2 GetFactor(Vector2 acceleration) const;

    const Component* lastTarget = nullptr; // only used for comparison
    std::array<Vector2, 5> velocities;     // units per second, newest first
    Vector3 lastPosition;
    Vector2 factor; // current scale factor; approaches the one for the current movement
    float timeStep = 0;
    bool hasMoved = false;
};
}
