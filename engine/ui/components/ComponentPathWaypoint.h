#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/PathMarker.h"

namespace Tavrel
{
// A stop on the path that it is a child of: followers walk from one to another.
class ComponentPathWaypoint : public ComponentVisual, public PathMarker
{
};
}
