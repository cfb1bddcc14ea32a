/*
 * Collects in Update the distance due for the frame, which ApplyToTarget takes off the swipie's
 * scroll and sets back to 0, so that none counts twice. The limits end the movement.
 */
#include "engine/ui/components/UIModifierScroll.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentSwipie.h"

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierScroll, UIModifier> registration("UIModifierScroll");
}

void UIModifierScroll::Update(float seconds)
{
    distance += (scrollForward ? scrollSpeed : -scrollSpeed) * GetTimeStep(seconds);
    UIModifier::Update(seconds);
}

void UIModifierScroll::ApplyToTarget(Component& target)
{
    auto* swipie = GameCore::Cast<ComponentSwipie>(&target);
    if (!swipie)
        return;
    const auto [low, high] = swipie->GetLimits();
    swipie->SetScroll(Clamp(swipie->GetScroll() - std::exchange(distance, 0.0f), low, high));
}

void UIModifierScroll::OnModifierStarted()
{
    // Drops what was collected without being applied.
    distance = 0;
    UIModifier::OnModifierStarted();
}
}
