#pragma once

#include "engine/ui/core/DrawList.h"

namespace Tavrel
{
class Component;

// What a component draws, cached since its appearance last changed. If the component has only moved since then, its
// vertices are moved, too, instead of being rebuilt.
class ComponentDrawing
{
public:
    void Render(Component& component);
    bool Follow(const Component& component); // false if it has to be rendered again

    const DrawList& GetList() const { return list; }
    Vector2 GetDistance() const { return distance; } // how far the component has moved since it was rendered
    Rectangle GetBounds() const { return bounds.Moved(distance); }

    size_t firstPiece = 0; // index of its first piece in the layer
    bool isOutdated = true;
    bool isStrict = true; // must keep its place in the drawing order

private:
    // Where an edge of the drawing is relative to the clip region. If it touches the region, it may have been clipped.
    enum class Edge : uint8_t
    {
        Inside,
        Touching,
        Beyond
    };
    using Edges = std::array<Edge, 4>; // left, right, top, bottom

    static Edges FindEdges(const Component& component, const Rectangle& bounds);

    DrawList list;
    Rectangle bounds;
    std::array<float, 6> place{}; // the component's axes and origin on the screen when it was rendered
    Vector2 distance;
    Edges edges{};
    bool canMove = false;
};
}
