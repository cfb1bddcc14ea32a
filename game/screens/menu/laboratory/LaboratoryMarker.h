#pragma once

#include "engine/ui/components/ComponentVisual3d.h"

namespace Tavrel
{
// A place in the laboratory that a component of the interface follows: something that stands or walks there, and how
// far from it, seen from itself.
class LaboratoryMarker final : public GameCore::GameCoreEntity
{
public:
    static void ConnectComponents(); // so that they find markers

    Property<Vector3> position{this, "position"};
    Property<Vector3> angles{this, "angles"}; // in degrees; only the one about z can be seen
    Property<Vector3> scale{this, "scale", Vector3::One};

    std::optional<ComponentVisual3d::WorldView> view; // none while it can't be seen
};
}
