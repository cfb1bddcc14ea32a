/*
 * Registers the path point by its type name, as a component that isn't drawn.
 */
#include "engine/ui/components/ComponentPathPoint.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentPathPoint, ComponentVisual> registration("ComponentPathPoint",
                                                                              {.isDrawn = TakesPart::No});
}
}
