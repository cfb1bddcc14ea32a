#include "engine/ui/components/UIModifierFade.h"

#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/components/ComponentVisual.h"

#include <algorithm>

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierFade, UIModifier> registration("UIModifierFade");
}

void UIModifierFade::OnModifierStarted()
{
    UIModifier::OnModifierStarted();
    Component* target = GetTarget();
    if (!target)
        return;
    part = target->visible.GetLiveValue() ? 1 : 0;
    target->propertyChangedEvent.Remove(&UIModifierFade::OnTargetChanged);
    target->propertyChangedEvent.Add(&UIModifierFade::OnTargetChanged);
}

// At once, because the frame may be drawn before the next update. Nothing fades that the player hasn't seen, as while a
// screen is filled.
void UIModifierFade::OnTargetChanged(Component& target, UIPropertyMapEntryGeneric& property)
{
    if (&property != &target.visible)
        return;
    const Component* parent = target.GetUIParent();
    const ComponentScreen* screen = target.FindParentScreen();
    const bool isSeen = parent && parent->IsVisible() && screen && !screen->IsAboutToAppear();
    for (Component* child = target.GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* fade = GameCore::Cast<UIModifierFade>(child); fade && fade->IsActive())
        {
            if (!isSeen)
                fade->part = target.visible.GetLiveValue() ? 1 : 0;
            fade->ApplyToTarget(target);
        }
}

// Sleeps while nothing fades.
void UIModifierFade::Update(float seconds)
{
    Component* target = GetTarget();
    if (!target)
        return;
    const float step = fadeTime > 0 ? GetTimeStep(seconds) / fadeTime : 1;
    part = std::clamp(target->visible.GetLiveValue() ? part + step : part - step, 0.0f, 1.0f);
    ApplyToTarget(*target);
}

void UIModifierFade::ApplyToTarget(Component& target)
{
    const bool isComing = target.visible.GetLiveValue();
    if (isApplying || part == (isComing ? 1.0f : 0.0f))
        return;
    isApplying = true;
    Wake();
    if (!isComing)
    {
        target.visible.SetFrameOverride(true);
        target.inputEnabled.SetFrameOverride(false);
    }
    if (auto* visual = GameCore::Cast<ComponentVisual>(&target))
    {
        const Colour own = visual->colour.GetLiveValue();
        visual->colour.SetFrameOverride(
            Colour::FromBytes(own.Red(), own.Green(), own.Blue(), uint8_t(float(own.Alpha()) * part)));
    }
    isApplying = false;
}
}
