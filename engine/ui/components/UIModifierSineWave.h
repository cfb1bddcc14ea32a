#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Lets a number of its parent swing around its own value: a coordinate, a colour's channel, a width.
class UIModifierSineWave : public UIModifier
{
public:
    Property<AsciiString> axis{this, "axis", "x"}; // x, y, z, w or r, g, b, a
    Property<AsciiString> propertyName{this, "property", "position"};
    Property<float> maxAmplitude{this, "maxAmplitude", 10};  // added at the crest
    Property<float> minAmplitude{this, "minAmplitude", -10}; // added half-way between crest and trough
    Property<float> frequency{this, "frequency", 10};        // in radians per second

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void ApplyToTarget(Component& target) override;

private:
    int axisIndex = 0;
    float elapsed = 0; // the next start continues here
    float offset = 0;
};
}
