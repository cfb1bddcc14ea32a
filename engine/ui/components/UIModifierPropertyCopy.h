#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Copies a property of its parent to another component's, as text, so that the two may be of different types.
class UIModifierPropertyCopy : public UIModifier
{
public:
    Property<AsciiString> targetComponent{this, "targetComponent"}; // a path from here
    Property<AsciiString> targetProperty{this, "targetProperty"};
    Property<AsciiString> sourceProperty{this, "sourceProperty"};
    Property<AsciiString> sourcePropertyComponent{this, "sourcePropertyComponent", "x"}; // or y, z, w, "All"

protected:
    void ApplyToTarget(Component& source) override;
};
}
