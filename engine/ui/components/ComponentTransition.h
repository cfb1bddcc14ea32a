#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Describes the transition from one screen to another. Code reads its properties by name.
class ComponentTransition : public Component
{
public:
    Property<AsciiString> fromGameScreen{this, "fromGameScreen"};
    Property<AsciiString> toGameScreen{this, "toGameScreen"};
    Property<AsciiString> triggerIn{this, "triggerIn"}; // fires when the transition starts to show the screen
};
}
