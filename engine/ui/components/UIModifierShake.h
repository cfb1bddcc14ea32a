#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Shakes its parent sideways for a while, then stops.
class UIModifierShake : public UIModifier
{
public:
    Property<float> animationTime{this, "animationTime", 1}; // in seconds; 0 or less: forever, without fading out
    Property<float> maxAmplitude{this, "maxAmplitude", 10};  // offset at the crest
    Property<float> minAmplitude{this, "minAmplitude", -10}; // offset half-way between crest and trough
    Property<float> maxFrequency{this, "maxFrequency", 10};  // per second
    Property<AsciiString> falloffAmplitude{this, "falloffAmplitude", "Snap"}; // curve names; "Snap": none
    Property<AsciiString> falloffFrequency{this, "falloffFrequency", "Snap"};

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void ApplyToTarget(Component& target) override;
    void OnModifierStarted() override;

private:
    float GetFalloff(const AsciiString& curve) const; // from 1 down to 0
    float GetFadeOut() const;

    float elapsed = 0;
    float phase = 0; // in radians
    float offset = 0;
};
}
