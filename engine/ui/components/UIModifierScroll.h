#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Scrolls the swipie that it lies in at a constant speed, until the end.
class UIModifierScroll : public UIModifier
{
public:
    Property<float> scrollSpeed{this, "scrollSpeed", 1}; // of the content, in a second
    Property<bool> scrollForward{this, "scrollForward", true};

    void Update(float seconds) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    float distance = 0; // that it hasn't scrolled yet
};
}
