#pragma once

#include "engine/ui/components/UIModifier.h"

namespace Tavrel::VelloUI
{
// Copies a property of its parent to another component. It is copied as text, so the types may differ.
class UIModifierPropertyCopy : public UIModifier
{
public:
    Property<AsciiString> targetComponent{this, "targetComponent"}; // path relative to this component
    Property<AsciiString> targetProperty{this, "targetProperty"};
    Property<AsciiString> sourceProperty{this, "sourceProperty"};
    Property<AsciiString> sourcePropertyComponent{this, "sourcePropertyComponent", "x"}; // or y, z, w, "All"

protected:
    void ApplyToTarget(Component& source) override;
};
}
