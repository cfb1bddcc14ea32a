/*
 * Passes the component's rectangle and its inverse world transform to a named layer, whose target
 * then covers this area. The children are sent to the same layer. A new layer name therefore needs
 * new draw lists, and a changed outline updates the target.
 */
#include "engine/ui/components/ComponentRenderTarget.h"

#include "engine/ui/core/UserInterfaceManager.h"

#include <cmath>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentRenderTarget, ComponentVisual> registration("ComponentRenderTarget");
}

void ComponentRenderTarget::OnLoaded()
{
    ComponentVisual::OnLoaded();
    clipsChildren = true;
}

void ComponentRenderTarget::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    // Clipping can't be switched off after loading.
    if (&property == &clipsChildren && !clipsChildren)
        clipsChildren = true;
    else if (&property == &renderTargetLayerName)
    {
        MarkClipDirty();
        UserInterfaceManager::GetInstance().MarkDrawListsDirty();
    }
}

int ComponentRenderTarget::GetLayerForChildren(int ownLayer) const
{
    const int shown = UserInterfaceManager::GetInstance().GetLayers().GetNumber(renderTargetLayerName);
    // A negative number means that there is no such layer; the children then stay on the
    // component's own layer.
    return shown < 0 ? ownLayer : shown;
}

void ComponentRenderTarget::OnOutlineChanged()
{
    if (!IsLoaded())
        return; // its transform isn't known yet
    UserInterfaceLayer* layer = UserInterfaceManager::GetInstance().GetLayers().Find(renderTargetLayerName);
    const TaggedMatrix* toLocal = GetInverseWorldTransform();
    const Rectangle local = GetLocalRect();
    // Without a layer, an inverse transform or at least one pixel in each direction, the target
    // keeps its last area.
    if (!IsVisible() || !layer || !toLocal || std::round(local.Width()) <= 0 || std::round(local.Height()) <= 0)
        return;
    const auto whole = [](float value) { return int(std::round(value)); };
    layer->target.SetRect({whole(local.left), whole(local.top), whole(local.right), whole(local.bottom)});
    layer->target.SetTransform(toLocal->GetMatrix());
}
}
