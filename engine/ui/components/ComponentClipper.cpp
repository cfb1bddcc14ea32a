#include "engine/ui/components/ComponentClipper.h"

#include "engine/core/ConvexPolygon.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr const char* BoundsName = "clippingBounds"; // a child with this name comes before others of its type
constexpr int MinCorners = 3;
constexpr int MaxCorners = 64;

const RegisterComponentType<ComponentClippingBounds, ComponentVisual> boundsRegistration("ComponentClippingBounds",
                                                                                         {.isDrawn = TakesPart::No});
const RegisterComponentType<ComponentClipper, ComponentVisual> registration("ComponentClipper",
                                                                            {.isDrawn = TakesPart::No});
}

void ComponentClippingBounds::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property == &clippingHullVertexCount)
        clippingHullVertexCount = std::clamp(int(clippingHullVertexCount), MinCorners, MaxCorners);
    if (GetUIParent())
        GetUIParent()->MarkClipDirty();
}

std::vector<Vertex> ComponentClippingBounds::BuildHull() const
{
    ConvexPolygon hull(GetLocalRect());
    if (clippingHullShape->EqualsNoCase(std::string_view("Ellipse")))
        hull.SetEllipse(GetLocalRect(), size_t(std::clamp(int(clippingHullVertexCount), MinCorners, MaxCorners)));
    GetLocalTransform().TransformVertices(hull.EditVertices());
    return {hull.GetVertices().begin(), hull.GetVertices().end()};
}

void ComponentClipper::OnCreated()
{
    ComponentVisual::OnCreated();
    if (!bounds)
        UserInterfaceManager::GetInstance().CreateComponentOfType(this, "ComponentClippingBounds", BoundsName);
    clipsChildren = true;
    clipsChildren.SaveLoadedValue();
}

void ComponentClipper::OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentVisual::OnChildAdded(child, reason);
    auto* added = GameCore::Cast<ComponentClippingBounds>(&child);
    if (added && (!bounds || added->GetName() == BoundsName))
        bounds = added;
    MarkClipDirty();
}

void ComponentClipper::OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentVisual::OnChildRemoved(child, reason);
    if (bounds == &child)
        bounds = nullptr;
    MarkClipDirty();
}

void ComponentClipper::BuildQuadVertices(std::vector<Vertex>& corners) const
{
    ComponentVisual::BuildQuadVertices(corners);
    if (!bounds || !bounds->IsEnabled() || !bounds->IsVisible())
        return;
    ClipRegion hull;
    hull.SetOutline(bounds->BuildHull(), {});
    hull.ClipFan(corners);
}
}
