#pragma once

#include "engine/core/Rectangle.h"
#include "engine/core/Vertex.h"

#include <span>
#include <vector>

namespace Tavrel
{
// A convex outline in two dimensions, clockwise on a screen whose y grows downwards, that clips points, rectangles,
// vertices and other outlines.
class ConvexPolygon
{
public:
    // A point lies on the inner side when a * x + b * y >= c.
    struct Edge
    {
        float a;
        float b;
        float c;
        float Distance(Vector2 p) const { return a * p.x + b * p.y - c; }
    };
    enum class Side
    {
        Across,
        Inside,
        Outside
    };

    ConvexPolygon() = default;
    explicit ConvexPolygon(size_t count) : vertices(count) {}
    explicit ConvexPolygon(const Rectangle& rectangle) { SetRectangle(rectangle); }

    // Vertices. Changing them resets all values computed from them.
    size_t GetCount() const { return vertices.size(); }
    bool IsEmpty() const { return vertices.empty(); }
    bool IsValid() const { return vertices.size() > 2; }
    std::span<const Vertex> GetVertices() const { return vertices; }
    std::span<Vertex> EditVertices();
    void Resize(size_t count);
    void Clear() { Resize(0); }
    void Translate(Vector2 by);
    void SetRectangle(const Rectangle& rectangle); // an empty one gives an empty polygon
    void SetTexture(const Rectangle& texture);     // only for polygons with four vertices
    void SetEllipse(const Rectangle& around, size_t count);

    // Questions
    const Rectangle& GetBounds() const;
    std::span<const Edge> GetEdges() const; // none for fewer than three vertices
    bool Contains(Vector2 point) const;     // including the border
    bool BoundsOverlap(const ConvexPolygon& other) const;
    Side Classify(const Rectangle& rectangle) const;

    // Clipping
    ConvexPolygon Intersection(const ConvexPolygon& other) const; // empty if they only touch
    void Clip(std::vector<Vertex>& fan) const;                    // keeps the part of a convex fan that is inside

private:
    void Changed();

    std::vector<Vertex> vertices;
    mutable Rectangle bounds;
    mutable std::vector<Edge> edges;
    mutable bool areBoundsDirty = true;
    mutable bool areEdgesDirty = true;
};
}
