/*
 * Keeps a convex outline together with its bounds and reduces it, or a fan of vertices, to what
 * lies inside another one. Upright rectangles are handled through their bounds alone; other
 * outlines are turned into a polygon when one is needed. Whenever the shape of the corners
 * changes, OutlineChanged has to follow, since the quick tests rely on the bounds and the
 * rectangle flag.
 */
#include "engine/ui/core/ClipRegion.h"

#include "engine/core/ConvexPolygon.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Shared borders count as covered, so a rectangle covers itself.
bool Covers(const Rectangle& outer, const Rectangle& inner)
{
    return inner.left >= outer.left && inner.right <= outer.right && inner.top >= outer.top &&
           inner.bottom <= outer.bottom;
}

// Most regions are rectangles, and usually nothing is cut off, so this avoids allocating memory.
void ClipToRectangle(std::vector<Vertex>& fan, const Rectangle& r)
{
    // The sign makes distances positive on the inner side of all four edges: for a right edge at
    // 100, x = 120 gives -1 * (120 - 100) = -20.
    struct Edge
    {
        float Vector3::*axis;
        float sign;
        float limit;
        float Distance(const Vertex& vertex) const { return sign * (vertex.position.*axis - limit); }
    };
    const Edge edges[] = {
        {&Vector3::x, 1, r.left}, {&Vector3::y, 1, r.top}, {&Vector3::x, -1, r.right}, {&Vector3::y, -1, r.bottom}};
    thread_local std::vector<Vertex> kept;
    for (const Edge& edge : edges)
    {
        // Also true for an empty fan, which keeps fan.back() below from being called without
        // vertices.
        if (std::all_of(fan.begin(), fan.end(), [&](const Vertex& vertex) { return edge.Distance(vertex) >= 0; }))
            continue;
        kept.clear();
        const Vertex* previous = &fan.back();
        float before = edge.Distance(*previous);
        for (const Vertex& current : fan)
        {
            const float distance = edge.Distance(current);
            // Adds a vertex where the outline crosses the edge: from 30 inside to 10 outside, it
            // lies at 30 / (30 + 10) = 0.75 of the way. A corner exactly on the edge gives a
            // product of 0 and is added once, by the next test.
            if (before * distance < 0)
                kept.push_back(previous->Towards(current, before / (before - distance)));
            if (distance >= 0)
                kept.push_back(current);
            previous = &current;
            before = distance;
        }
        // Swapping hands the old buffer to the next edge or call, so its memory is used again.
        fan.swap(kept);
    }
}

ConvexPolygon MakePolygon(std::span<const Vertex> corners)
{
    ConvexPolygon polygon(corners.size());
    std::copy(corners.begin(), corners.end(), polygon.EditVertices().begin());

    // Mirroring a component reverses its outline, but a polygon must be clockwise.
    float twiceArea = 0;
    // The modulo closes the outline by joining the last corner to the first.
    for (size_t i = 0; i < corners.size(); ++i)
        twiceArea += corners[i].position.XY().Cross(corners[(i + 1) % corners.size()].position.XY());
    if (twiceArea < 0)
        std::reverse(polygon.EditVertices().begin(), polygon.EditVertices().end());
    return polygon;
}
}

void ClipRegion::Clear()
{
    corners.clear();
    bounds = {};
    isUpright = false;
}

void ClipRegion::SetRectangle(const Rectangle& r)
{
    Clear();
    if (r.IsEmpty())
        return;
    for (const Vector2 corner : {Vector2{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}})
        corners.emplace_back().position = {corner.x, corner.y, 0};
    bounds = r;
    isUpright = true;
}

void ClipRegion::SetOutline(std::span<const Vertex> outline, const TaggedMatrix& transform)
{
    // The outline must not refer to this region's own corners, because assign overwrites them.
    corners.assign(outline.begin(), outline.end());
    transform.TransformVertices(corners);
    OutlineChanged();
}

void ClipRegion::OutlineChanged()
{
    if (IsEmpty())
        return Clear();
    bounds = {corners[0].position.x, corners[0].position.y, corners[0].position.x, corners[0].position.y};
    for (const Vertex& corner : corners)
        bounds = bounds.Union({corner.position.x, corner.position.y, corner.position.x, corner.position.y});
    // The comparison is exact. A quarter turn still gives a rectangle, while a corner slightly off
    // the bounds makes it a general polygon, which is slower to clip.
    isUpright = corners.size() == 4 && std::all_of(corners.begin(), corners.end(),
                                                   [this](const Vertex& corner)
                                                   {
                                                       const Vector3& p = corner.position;
                                                       return (p.x == bounds.left || p.x == bounds.right) &&
                                                              (p.y == bounds.top || p.y == bounds.bottom);
                                                   });
}

bool ClipRegion::IsWithin(const ClipRegion& rectangle) const
{
    // Comparing bounds is enough, because an upright region fills its own and this outline can't
    // reach beyond its bounds.
    return !IsEmpty() && rectangle.isUpright && Covers(rectangle.bounds, bounds);
}

void ClipRegion::Move(Vector2 by)
{
    // Moving doesn't change the shape, so isUpright stays valid and the bounds can simply move
    // along.
    for (Vertex& corner : corners)
        corner.position = {corner.position.x + by.x, corner.position.y + by.y, corner.position.z};
    bounds = bounds.Moved(by);
}

void ClipRegion::ClipTo(const ClipRegion& other)
{
    if (IsEmpty() || IsWithin(other))
        return;
    if (other.IsEmpty() || !bounds.Intersects(other.bounds))
        return Clear();
    other.ClipFan(corners);
    OutlineChanged();
    // Regions that merely touch can leave a strip without area, which counts as empty.
    if (bounds.IsEmpty())
        Clear();
}

void ClipRegion::ClipFan(std::vector<Vertex>& fan) const
{
    if (IsEmpty())
        fan.clear();
    else if (isUpright)
        ClipToRectangle(fan, bounds);
    else
        MakePolygon(corners).Clip(fan);
}

bool ClipRegion::Contains(Vector2 p) const
{
    // The bounds reject distant points cheaply and settle the question for rectangles; a polygon
    // is built just for the rest.
    if (IsEmpty() || p.x < bounds.left || p.x > bounds.right || p.y < bounds.top || p.y > bounds.bottom)
        return false;
    return isUpright || MakePolygon(corners).Contains(p);
}
}
