/*
 * Adds a sine to the parent's x position. Update computes the offset before the base class applies
 * it, and stops the modifier when animationTime is over. The strength is the product of a chosen
 * falloff curve and a short fade at the end.
 */
#include "engine/ui/components/UIModifierShake.h"

#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"

#include <numbers>

namespace Tavrel::VelloUI
{
namespace
{
constexpr float FadeOutTime = 0.15f; // in seconds, at the end of each shake
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

const RegisterComponentType<UIModifierShake, UIModifier> registration("UIModifierShake");
const AsciiString PositionName = "position";
const AsciiString NoFalloff = "Snap";
}

// Always uses the real frame time, even in a group.
void UIModifierShake::Update(float seconds)
{
    elapsed += seconds;
    // Summed up step by step, because the falloff changes the frequency; a phase taken from
    // elapsed alone would jump.
    phase = WrapFloat(phase + FullTurn * maxFrequency * GetFalloff(falloffFrequency) * seconds, FullTurn);
    offset =
        GetFalloff(falloffAmplitude) * GetFadeOut() * (minAmplitude + (maxAmplitude - minAmplitude) * std::sin(phase));
    UIModifier::Update(seconds);
    if (animationTime > 0 && elapsed >= animationTime)
        Stop();
}

float UIModifierShake::GetFalloff(const AsciiString& curve) const
{
    if (animationTime <= 0 || curve == NoFalloff)
        return 1;
    return LerpModes::Apply(LerpModes::FromName(curve), 1 - elapsed / animationTime);
}

float UIModifierShake::GetFadeOut() const
{
    // At 0.06 s before the end it is 0.4; once the time is over it is 0, so the last offset shown
    // is 0.
    return animationTime > 0 ? Clamp((animationTime - elapsed) / FadeOutTime, 0, 1) : 1;
}

void UIModifierShake::ApplyToTarget(Component& target)
{
    if (auto* position = target.FindProperty<Vector3>(PositionName))
        ShowWithOffset(*position, 0, offset);
}

void UIModifierShake::OnModifierStarted()
{
    elapsed = 0;
    phase = 0;
    UIModifier::OnModifierStarted();
}

void UIModifierShake::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    UIModifier::OnPropertyChanged(property);
    if (&property == &maxFrequency && maxFrequency < 0)
        maxFrequency = 0;
}
}
