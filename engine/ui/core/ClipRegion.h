#pragma once

#include "engine/core/Rectangle.h"
#include "engine/core/TaggedMatrix.h"
#include "engine/core/Vertex.h"

#include <span>
#include <vector>

namespace Tavrel
{
// The area of the screen where something is visible: a convex outline in screen coordinates. Its corners also carry
// texture coordinates and colours, so a component that draws its own rectangle can draw this outline directly.
class ClipRegion
{
public:
    ClipRegion() = default;
    explicit ClipRegion(const Rectangle& rectangle) { SetRectangle(rectangle); }

    void Clear();
    void SetRectangle(const Rectangle& rectangle); // an empty rectangle gives an empty region
    void SetOutline(std::span<const Vertex> corners, const TaggedMatrix& transform);
    void ClipTo(const ClipRegion& other);             // reduces it to the part inside the other region
    bool IsWithin(const ClipRegion& rectangle) const; // if certain; false if the argument isn't a rectangle
    void Move(Vector2 by);

    bool IsEmpty() const { return corners.size() < 3; }
    bool IsRectangle() const { return isUpright; } // true if it fills its bounds
    const Rectangle& GetBounds() const { return bounds; }
    std::span<const Vertex> GetCorners() const { return corners; }
    bool Contains(Vector2 point) const;           // including the border
    void ClipFan(std::vector<Vertex>& fan) const; // reduces a convex fan to the part inside the region

private:
    void OutlineChanged();

    std::vector<Vertex> corners;
    Rectangle bounds;
    bool isUpright = false; // an axis-aligned rectangle
};
}
