#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Scrolls the swipie around it at a constant speed until the end.
class UIModifierScroll : public UIModifier
{
public:
    Property<float> scrollSpeed{this, "scrollSpeed", 1}; // units per second
    Property<bool> scrollForward{this, "scrollForward", true};

    void Update(float seconds) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    float distance = 0; // distance still to scroll
};
}
