#pragma once

#include "engine/core/Rectangle.h"
#include "engine/core/TaggedMatrix.h"
#include "engine/core/Vertex.h"

#include <span>
#include <vector>

namespace Tavrel
{
// Where something may be seen: a convex outline in screen coordinates. Its corners carry texture coordinates and
// colours too, so a component that draws its own rectangle draws this outline as it is.
class ClipRegion
{
public:
    ClipRegion() = default;
    explicit ClipRegion(const Rectangle& rectangle) { SetRectangle(rectangle); }

    void Clear();
    void SetRectangle(const Rectangle& rectangle); // empty for an empty one
    void SetOutline(std::span<const Vertex> corners, const TaggedMatrix& transform);
    void ClipTo(const ClipRegion& other);             // keeps what lies inside the other
    bool IsWithin(const ClipRegion& rectangle) const; // for sure; false for another outline than a rectangle
    void Move(Vector2 by);

    bool IsEmpty() const { return corners.size() < 3; }
    bool IsRectangle() const { return isUpright; } // it fills its bounds
    const Rectangle& GetBounds() const { return bounds; }
    std::span<const Vertex> GetCorners() const { return corners; }
    bool Contains(Vector2 point) const;           // the border belongs to it
    void ClipFan(std::vector<Vertex>& fan) const; // keeps the part of a convex fan that lies inside

private:
    void OutlineChanged();

    std::vector<Vertex> corners;
    Rectangle bounds;
    bool isUpright = false; // it fills its bounds
};
}
