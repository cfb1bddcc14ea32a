#include "engine/ui/components/ComponentPolygon.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
constexpr float SquareSize = 100;

const RegisterComponentType<ComponentPolygon, ComponentTriangleList> registration("ComponentPolygon");

using Corners = std::array<const Vertex*, 3>;

float GetTurn(const Vertex& a, const Vertex& b,
              const Vertex& c) // above 0 for a turn to the right, as seen on the screen
{
    return (b.position - a.position).XY().Cross((c.position - b.position).XY());
}

float GetTurn(const std::vector<Vertex>& outline)
{
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i)
        area += outline[i].position.XY().Cross(outline[(i + 1) % outline.size()].position.XY());
    return area < 0 ? -1.0f : 1.0f;
}

bool IsInside(const Vertex& point, const Corners& corners, float turn) // or on an edge
{
    for (size_t i = 0; i < corners.size(); ++i)
        if (GetTurn(*corners[i], *corners[(i + 1) % corners.size()], point) * turn < 0)
            return false;
    return true;
}

// The triangle can be cut off when its corner doesn't turn inwards, and no other point of the outline lies in it.
bool IsEar(const std::vector<Vertex>& outline, const Corners& corners, float turn)
{
    const auto isInTheWay = [&](const Vertex& point)
    {
        const auto isCorner = [&](const Vertex* corner) { return corner->position == point.position; };
        return std::none_of(corners.begin(), corners.end(), isCorner) && IsInside(point, corners, turn);
    };
    return GetTurn(*corners[0], *corners[1], *corners[2]) * turn >= 0 &&
           std::none_of(outline.begin(), outline.end(), isInTheWay);
}
}

void ComponentPolygon::Update(float seconds)
{
    ComponentTriangleList::Update(seconds);
    if (arePointsDirty)
    {
        points.clear();
        BuildPolygonPoints(points);
        MarkTrianglesDirty();
    }
    arePointsDirty = isHeld;
    if (isHeld)
        Wake();
}

void ComponentPolygon::BuildPolygonPoints(std::vector<Vertex>& outline)
{
    for (const Vector2 corner : {Vector2{0, 0}, {SquareSize, 0}, {SquareSize, SquareSize}, {0, SquareSize}})
        outline.push_back({.position = {corner.x, corner.y, 0}, .texCoords = {}});
}

void ComponentPolygon::BuildTriangles(std::vector<Vertex>& triangles)
{
    std::vector<const Vertex*> left;
    for (const Vertex& point : points)
        left.push_back(&point);
    const float turn = GetTurn(points);
    for (size_t current = 1; current < left.size() && left.size() > 2;)
    {
        const Corners corners{left[current - 1], left[current], left[(current + 1) % left.size()]};
        if (!IsEar(points, corners, turn))
        {
            ++current;
            continue;
        }
        for (const Vertex* corner : corners)
            triangles.push_back(*corner);
        left.erase(left.begin() + ptrdiff_t(current));
        current = 1;
    }
}

// Touches

void ComponentPolygon::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentTriangleList::OnTouchDown(point, handled);
    isHeld = true;
    RequestFocus();
    Wake();
}

void ComponentPolygon::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentTriangleList::OnTouchUp(point, handled);
    LetGo();
}

void ComponentPolygon::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentTriangleList::OnTouchUpHeldOutside(point, handled);
    LetGo();
}

void ComponentPolygon::LetGo()
{
    isHeld = false;
    ReleaseFocus();
}
}
