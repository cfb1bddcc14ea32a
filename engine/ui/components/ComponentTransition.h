#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Tells in a screen file how the game goes from one of its screens to another. Code reads it by the properties' names.
class ComponentTransition : public Component
{
public:
    Property<AsciiString> fromGameScreen{this, "fromGameScreen"};
    Property<AsciiString> toGameScreen{this, "toGameScreen"};
    Property<AsciiString> triggerIn{this, "triggerIn"}; // fires when the transition comes in
};
}
