#pragma once

#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/PathMarker.h"

namespace Tavrel
{
// Bends the path that it is a child of. Followers don't stop there.
class ComponentPathPoint : public ComponentVisual, public PathMarker
{
};
}
