#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Describes in a screen file how the game changes from one screen to another. Code reads the properties by name.
class ComponentTransition : public Component
{
public:
    Property<AsciiString> fromGameScreen{this, "fromGameScreen"};
    Property<AsciiString> toGameScreen{this, "toGameScreen"};
    Property<AsciiString> triggerIn{this, "triggerIn"}; // fires when the transition comes in
};
}
