/*
 * Adds a sine of the time to one number of a chosen property. Update computes the offset before
 * the base class applies it, while axisIndex is parsed when axis changes, so that its text isn't
 * read in each frame.
 */
#include "engine/ui/components/UIModifierSineWave.h"

#include "engine/core/MathHelpers.h"

#include <numbers>

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierSineWave, UIModifier> registration("UIModifierSineWave");

// Either name works in upper or lower case: "G" gives 1, as "y" does.
int ParseAxis(const AsciiString& text) // -1 if the text isn't an axis
{
    constexpr std::string_view Names[][2] = {{"x", "r"}, {"y", "g"}, {"z", "b"}, {"w", "a"}};
    for (int i = 0; i < 4; ++i)
        if (text.EqualsNoCase(Names[i][0]) || text.EqualsNoCase(Names[i][1]))
            return i;
    return -1;
}
}

void UIModifierSineWave::Update(float seconds)
{
    elapsed += GetTimeStep(seconds);
    const float phase = WrapFloat(frequency * elapsed, 2 * std::numbers::pi_v<float>);
    // With the default amplitudes it runs from 10 at the crest through -10 to -30.
    offset = minAmplitude + (maxAmplitude - minAmplitude) * std::sin(phase);
    UIModifier::Update(seconds);
}

void UIModifierSineWave::ApplyToTarget(Component& target)
{
    // A float has a single number, so the axis doesn't matter.
    if (UIPropertyMapEntryGeneric* property = target.FindProperty(propertyName))
        ShowWithOffset(*property, property->GetType() == UIPropertyType::Float ? 0 : axisIndex, offset);
}

void UIModifierSineWave::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    UIModifier::OnPropertyChanged(property);
    if (&property == &axis)
    {
        axisIndex = ParseAxis(axis);
        if (axisIndex < 0)
            axis = "x";
    }
    else if (&property == &frequency && frequency < 0)
        frequency = 0;
}
}
