#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Starts all modifiers in it together. They affect the group's parent.
class UIModifierGroup : public UIModifier
{
public:
    void Play() override;
    float GetTimeStep(float) const override { return timeStep; }
    void Update(float seconds) override;

private:
    float timeStep = 0; // duration of the last update
};
}
