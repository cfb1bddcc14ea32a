#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Turns its parent round and round.
class UIModifierRotate : public UIModifier
{
public:
    Property<float> animationTime{this, "animationTime", 1}; // seconds for a full turn; negative: the other way round

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void ApplyToTarget(Component& target) override;

private:
    float elapsed = 0; // of the current turn; the next start continues here
};
}
