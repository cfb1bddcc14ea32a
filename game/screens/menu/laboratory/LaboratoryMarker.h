#pragma once

#include "engine/ui/components/ComponentVisual3d.h"

namespace Tavrel
{
// A place in the laboratory that a component of the interface follows. Its position is relative to a node or a walking
// figure.
class LaboratoryMarker final : public GameCore::GameCoreEntity
{
public:
    static void ConnectComponents(); // lets them find markers

    Property<Vector3> position{this, "position"};
    Property<Vector3> angles{this, "angles"}; // in degrees; only z has an effect
    Property<Vector3> scale{this, "scale", Vector3::One};

    std::optional<ComponentVisual3d::WorldView> view; // empty while it is out of view
};
}
