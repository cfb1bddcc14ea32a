#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/PathMarker.h"

namespace Tavrel
{
// A stop on the path that is its parent. Followers move from one waypoint to the next.
class ComponentPathWaypoint : public ComponentVisual, public PathMarker
{
};
}
