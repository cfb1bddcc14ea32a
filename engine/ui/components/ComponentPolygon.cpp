/*
 * Cuts an outline into triangles, and does so again in each update while the component is held.
 * The touch events set and clear that state together with the focus. A subclass can supply another
 * outline, whose corners must follow each other in the direction that Turn counts as positive.
 */
#include "engine/ui/components/ComponentPolygon.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentPolygon, ComponentTriangleList> registration("ComponentPolygon");

// Above zero for a clockwise turn where the y axis points down, 0 for a straight line.
float Turn(const Vertex& from, const Vertex& over, const Vertex& to)
{
    return (over.position - from.position).XY().Cross((to.position - over.position).XY());
}

bool IsInside(const Vertex& point, const Vertex& a, const Vertex& b, const Vertex& c)
{
    // Points on an edge count as inside, so a corner that touches the triangle prevents the cut.
    return Turn(a, b, point) >= 0 && Turn(b, c, point) >= 0 && Turn(c, a, point) >= 0;
}
}

ComponentPolygon::ComponentPolygon()
{
    touchDownEvent.Add({this, &ComponentPolygon::OnHeld});
    touchUpEvent.Add({this, &ComponentPolygon::OnLetGo});
    touchUpHeldOutsideEvent.Add({this, &ComponentPolygon::OnLetGo});
}

void ComponentPolygon::OnHeld(Component&, Vector2, bool&)
{
    isHeld = true;
    RequestFocus();
    Wake();
}

void ComponentPolygon::OnLetGo(Component&, Vector2, bool&)
{
    isHeld = false;
    ReleaseFocus();
}

void ComponentPolygon::Update(float seconds)
{
    ComponentTriangleList::Update(seconds);
    if (!isHeld)
        return;
    MarkTrianglesDirty();
    Wake();
}

void ComponentPolygon::BuildPolygonPoints(std::vector<Vertex>& outline)
{
    constexpr float Size = 100;
    const auto square = MakeQuad({0, 0, Size, Size}, {0, 0, 0, 0});
    outline.assign(square.begin(), square.end());
}

// Ear clipping: repeatedly cuts off a corner whose triangle contains no other point.
void ComponentPolygon::BuildTriangles(std::vector<Vertex>& triangles)
{
    points.clear();
    BuildPolygonPoints(points);
    std::vector<Vertex> left = points;
    // The modulo turns the last value of corner into index 0. After a cut the search starts again;
    // a whole round without an ear ends it.
    for (size_t corner = 1; left.size() > 2 && corner <= left.size();)
    {
        const Vertex& before = left[corner - 1];
        const Vertex& current = left[corner % left.size()];
        const Vertex& after = left[(corner + 1) % left.size()];
        bool isEar = Turn(before, current, after) > 0;
        for (const Vertex& other : points)
            isEar = isEar && (other.position == before.position || other.position == current.position ||
                              other.position == after.position || !IsInside(other, before, current, after));
        if (!isEar)
        {
            ++corner;
            continue;
        }
        triangles.insert(triangles.end(), {before, current, after});
        // The three references point into this vector, so the triangle must be stored before the
        // corner is erased.
        left.erase(left.begin() + ptrdiff_t(corner % left.size()));
        corner = 1;
    }
}
}
