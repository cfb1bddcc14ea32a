#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/PathMarker.h"

namespace Tavrel
{
// Bends the path that is its parent. Followers don't stop here.
class ComponentPathPoint : public ComponentVisual, public PathMarker
{
};
}
