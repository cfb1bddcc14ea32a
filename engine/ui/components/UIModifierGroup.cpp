/*
 * Restarts its child modifiers and itself together, and keeps the step computed in its own update,
 * so that GetTimeStep gives the same value until the next one.
 */
#include "engine/ui/components/UIModifierGroup.h"

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierGroup, UIModifier> registration("UIModifierGroup");
}

void UIModifierGroup::Play()
{
    enabled = false;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* modifier = GameCore::Cast<UIModifier>(child))
            modifier->Play();
    UIModifier::Play();
}

void UIModifierGroup::Update(float seconds)
{
    Wake();
    timeStep = UIModifier::GetTimeStep(seconds);
}
}
