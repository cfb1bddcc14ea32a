#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Swings a number of its parent around its value: a coordinate, a colour channel, a width.
class UIModifierSineWave : public UIModifier
{
public:
    Property<AsciiString> axis{this, "axis", "x"}; // x, y, z, w or r, g, b, a
    Property<AsciiString> propertyName{this, "property", "position"};
    Property<float> maxAmplitude{this, "maxAmplitude", 10};  // offset at the crest
    Property<float> minAmplitude{this, "minAmplitude", -10}; // offset half-way between crest and trough
    Property<float> frequency{this, "frequency", 10};        // in radians per second

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void ApplyToTarget(Component& target) override;

private:
    int axisIndex = 0;
    float elapsed = 0; // kept for the next start
    float offset = 0;
};
}
