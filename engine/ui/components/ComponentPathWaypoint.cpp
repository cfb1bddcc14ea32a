/*
 * Registers the waypoint by its type name, so that it takes no part in drawing.
 */
#include "engine/ui/components/ComponentPathWaypoint.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentPathWaypoint, ComponentVisual> registration("ComponentPathWaypoint",
                                                                                 {.isDrawn = TakesPart::No});
}
}
