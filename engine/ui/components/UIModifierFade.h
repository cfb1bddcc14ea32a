#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Fades its parent in and out whenever the parent's `visible` changes. While it fades out, it takes no touches.
class UIModifierFade : public UIModifier
{
public:
    Property<float> fadeTime{this, "fadeTime", 0.15f}; // in seconds

    void Update(float seconds) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    static void OnTargetChanged(Component& target, UIPropertyMapEntryGeneric& property);

    float part = 0; // of the parent's opacity
    bool isApplying = false;
};
}
