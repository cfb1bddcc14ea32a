/*
 * Lets components that follow an entity find their view through its marker. ConnectComponents()
 * installs FindView() for them.
 */
#include "game/screens/menu/laboratory/LaboratoryMarker.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<LaboratoryMarker, GameCore::GameCoreEntity> registration("LaboratoryMarker");

bool FindView(const GameCore::GameCoreEntity& entity, ComponentVisual3d::WorldView& view)
{
    const auto* marker = GameCore::Cast<LaboratoryMarker>(&entity);
    // Other entities, and markers that are out of view, leave the caller's view unchanged.
    if (!marker || !marker->view)
        return false;
    view = *marker->view;
    return true;
}
}

void LaboratoryMarker::ConnectComponents() { ComponentVisual3d::findWorldView = FindView; }
}
