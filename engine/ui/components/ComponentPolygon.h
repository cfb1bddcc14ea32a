#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// Fills an outline of any form. The outline is asked for again in every frame while a finger holds the component.
class ComponentPolygon : public ComponentTriangleList
{
public:
    ComponentPolygon();

    void Update(float seconds) override;

protected:
    virtual void BuildPolygonPoints(std::vector<Vertex>& points); // in order around it; here a square
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    void OnHeld(Component&, Vector2, bool&);
    void OnLetGo(Component&, Vector2, bool&);

    std::vector<Vertex> points;
    bool isHeld = false;
};
}
