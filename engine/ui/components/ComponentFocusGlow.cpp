/*
 * Each update scales the frame's own alpha by how far its parent's focus animation has progressed,
 * overrides the colour with the result, and gives a parent that is a text a matching stroke and
 * shadow.
 */
#include "engine/ui/components/ComponentFocusGlow.h"

#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentFocusGlow, ComponentWindow> registration("ComponentFocusGlow");

Colour WithAlpha(Colour colour, float alpha)
{
    // The fraction is cut off, so 127.5 becomes 127. The value must stay within 0 to 255, as
    // converting a float beyond the type's range is undefined.
    return Colour::FromBytes(colour.Red(), colour.Green(), colour.Blue(), uint8_t(alpha));
}
}

void ComponentFocusGlow::Update(float seconds)
{
    Wake(); // otherwise its own colour would show again
    if (auto* parent = GameCore::Cast<ComponentVisual>(GetUIParent()))
    {
        const DpadFocusManager& focus = UserInterfaceManager::GetInstance().GetDpadFocus();
        const float strength = focus.GetFocusAnimationProgress(*parent);
        const Colour own = colour.GetLiveValue();
        // With an own alpha of 200, a strength of 0.5 gives 100.
        colour.SetFrameOverride(WithAlpha(own, strength * float(own.Alpha())));
        if (auto* text = GameCore::Cast<ComponentText>(parent))
            LightText(*text, strength);
    }
    ComponentWindow::Update(seconds);
}

void ComponentFocusGlow::LightText(ComponentText& text, float strength)
{
    constexpr Colour Light = Colour::FromBytes(2, 249, 255);

    text.secondStrokeSize = strength;
    text.secondStrokeColour = ColourBlack;
    text.softShadowOffset = Vector3::Zero;
    text.softShadowSize = 20;
    text.softShadowColour = WithAlpha(Light, strength * 255);
}
}
