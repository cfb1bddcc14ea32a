#pragma once

#include "engine/ui/core/DrawList.h"

namespace Tavrel
{
class Component;

// What a component draws, kept from the frame in which its looks last changed. One that has only moved since isn't
// asked again: its vertices are moved.
class ComponentDrawing
{
public:
    void Render(Component& component);
    bool Follow(const Component& component); // false: it has to be rendered again

    const DrawList& GetList() const { return list; }
    Vector2 GetDistance() const { return distance; } // from the list's vertices to where they belong now
    Rectangle GetBounds() const { return bounds.Moved(distance); }

    size_t firstPiece = 0; // its first one in the layer
    bool isOutdated = true;
    bool isStrict = true; // nothing else may change places with it

private:
    // Where an edge of what was drawn lies: what touches the clip region may have been cut off there.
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
    std::array<float, 6> place{}; // of the component when it drew itself: its axes on the screen, and its origin
    Vector2 distance;
    Edges edges{};
    bool canMove = false;
};
}
