/*
 * Counts the time within the current turn and shows it as an angle added to the z number of the
 * parent's rotation: with 4 s per turn, 1 s gives 90, and with -4 it gives -90. At 0 nothing
 * turns.
 */
#include "engine/ui/components/UIModifierRotate.h"

#include "engine/core/MathHelpers.h"

namespace Tavrel::VelloUI
{
namespace
{
constexpr float ShortestTurn = 0.01f; // seconds

const RegisterComponentType<UIModifierRotate, UIModifier> registration("UIModifierRotate");
const AsciiString RotationName = "rotation";
}

void UIModifierRotate::Update(float seconds)
{
    if (animationTime != 0)
        elapsed = WrapFloat(elapsed + GetTimeStep(seconds), std::abs(animationTime));
    UIModifier::Update(seconds);
}

void UIModifierRotate::ApplyToTarget(Component& target)
{
    auto* rotation = target.FindProperty<Rotation>(RotationName);
    if (rotation && animationTime != 0)
        ShowWithOffset(*rotation, 2, 360 * elapsed / animationTime);
}

void UIModifierRotate::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    UIModifier::OnPropertyChanged(property);
    // Keeps the sign and thus the direction: -0.001 becomes -0.01.
    if (&property == &animationTime && animationTime != 0 && std::abs(animationTime) < ShortestTurn)
        animationTime = std::copysign(ShortestTurn, animationTime);
}
}
