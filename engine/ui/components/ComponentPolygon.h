#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// A filled outline. This one is a white square; derived classes give others, which may be concave.
class ComponentPolygon : public ComponentTriangleList
{
public:
    void Update(float seconds) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;

protected:
    virtual void BuildPolygonPoints(std::vector<Vertex>& points); // each frame while a finger holds the component
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    void LetGo();

    std::vector<Vertex> points;
    bool arePointsDirty = true;
    bool isHeld = false;
};
}
