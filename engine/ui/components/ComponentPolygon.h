#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// Fills any polygon. While a finger holds the component, the outline is built again in every frame.
class ComponentPolygon : public ComponentTriangleList
{
public:
    ComponentPolygon();

    void Update(float seconds) override;

protected:
    virtual void BuildPolygonPoints(std::vector<Vertex>& points); // corners in order; the default is a square
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    void OnHeld(Component&, Vector2, bool&);
    void OnLetGo(Component&, Vector2, bool&);

    std::vector<Vertex> points;
    bool isHeld = false;
};
}
