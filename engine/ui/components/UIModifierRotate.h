#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Rotates its parent continuously.
class UIModifierRotate : public UIModifier
{
public:
    Property<float> animationTime{this, "animationTime", 1}; // seconds per rotation; negative: reversed

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void ApplyToTarget(Component& target) override;

private:
    float elapsed = 0; // time in the current rotation; kept for the next start
};
}
