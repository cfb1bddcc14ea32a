/*
 * Registers the transition type under its name, as a Component.
 */
#include "engine/ui/components/ComponentTransition.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentTransition, Component> registration("ComponentTransition");
}
}
