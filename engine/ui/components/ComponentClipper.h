#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// The shape that a clipper cuts its children to: a rectangle or an ellipse, placed like any component.
class ComponentClippingBounds : public ComponentVisual
{
public:
    Property<AsciiString> clippingHullShape{this, "clippingHullShape", "Rectangle"}; // or "Ellipse"
    Property<int32_t> clippingHullVertexCount{this, "clippingHullVertexCount", 32};  // corners of the ellipse, 3 to 64

    std::vector<Vertex> BuildHull() const; // in the clipper's coordinates
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};

// Clips its children to the shape of its child "clippingBounds".
class ComponentClipper : public ComponentVisual
{
public:
    void OnCreated() override;

protected:
    void BuildQuadVertices(std::vector<Vertex>& corners) const override;
    void OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason) override;
    void OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    ComponentClippingBounds* bounds = nullptr;
};
}
