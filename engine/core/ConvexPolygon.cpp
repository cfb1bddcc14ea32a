#include "engine/core/ConvexPolygon.h"

#include "engine/core/MathHelpers.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float Tolerance = 1e-5f;

// Keeps what is on the inner side of the edge, or outside by no more than the tolerance.
std::vector<Vertex> ClipByEdge(std::span<const Vertex> source, const ConvexPolygon::Edge& edge, float tolerance)
{
    std::vector<Vertex> kept;
    if (source.empty())
        return kept;
    kept.reserve(source.size() + 1);
    const Vertex* previous = &source.back();
    float previousDistance = edge.Distance(previous->position.XY());
    for (const Vertex& current : source)
    {
        const float distance = edge.Distance(current.position.XY());
        const bool crosses =
            previousDistance * distance < 0 && std::min(std::abs(previousDistance), std::abs(distance)) >= tolerance;
        if (crosses)
            kept.push_back(previous->Towards(current, previousDistance / (previousDistance - distance)));
        if (distance > -tolerance || distance >= 0)
            kept.push_back(current);
        previous = &current;
        previousDistance = distance;
    }
    return kept;
}

float Area(std::span<const Vertex> outline)
{
    float twice = 0;
    for (size_t i = 0; i < outline.size(); ++i)
        twice += outline[i].position.XY().Cross(outline[(i + 1) % outline.size()].position.XY());
    return std::abs(twice) / 2;
}
}

void ConvexPolygon::Changed() { areBoundsDirty = areEdgesDirty = true; }

std::span<Vertex> ConvexPolygon::EditVertices()
{
    Changed();
    return vertices;
}

void ConvexPolygon::Resize(size_t count)
{
    vertices.resize(count);
    Changed();
}

void ConvexPolygon::Translate(Vector2 by)
{
    for (Vertex& vertex : EditVertices())
        vertex.position += {by.x, by.y, 0};
}

void ConvexPolygon::SetRectangle(const Rectangle& r)
{
    Clear();
    if (r.IsEmpty())
        return;
    Resize(4);
    const Vector2 corners[] = {{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
    for (size_t i = 0; i < 4; ++i)
        vertices[i].position = {corners[i].x, corners[i].y, 0};
}

void ConvexPolygon::SetTexture(const Rectangle& t)
{
    if (vertices.size() != 4)
        return;
    const Vector2 corners[] = {{t.left, t.top}, {t.right, t.top}, {t.right, t.bottom}, {t.left, t.bottom}};
    for (size_t i = 0; i < 4; ++i)
        vertices[i].texCoords = corners[i];
}

void ConvexPolygon::SetEllipse(const Rectangle& around, size_t count)
{
    vertices.assign(count, Vertex());
    Changed();
    for (size_t i = 0; i < count; ++i)
    {
        const float angle = float(i) * 360 / float(count) * RadiansPerDegree;
        const Vector2 p = around.Centre() + around.Size() / 2 * Vector2{std::cos(angle), std::sin(angle)};
        vertices[i].position = {p.x, p.y, 0};
    }
}

const Rectangle& ConvexPolygon::GetBounds() const
{
    if (areBoundsDirty && !vertices.empty())
    {
        const Vector2 first = vertices[0].position.XY();
        bounds = {first.x, first.y, first.x, first.y};
        for (const Vertex& vertex : vertices)
        {
            const Vector2 p = vertex.position.XY();
            bounds = bounds.Union({p.x, p.y, p.x, p.y});
        }
    }
    areBoundsDirty = false;
    return bounds;
}

std::span<const ConvexPolygon::Edge> ConvexPolygon::GetEdges() const
{
    if (areEdgesDirty)
    {
        edges.clear();
        for (size_t i = 0; IsValid() && i < vertices.size(); ++i)
        {
            const Vector2 start = vertices[i].position.XY();
            const Vector2 end = vertices[(i + 1) % vertices.size()].position.XY();
            const Vector2 normal = Vector2{start.y - end.y, end.x - start.x}.Normalised();
            edges.push_back({normal.x, normal.y, normal.Dot(start)});
        }
        areEdgesDirty = false;
    }
    return edges;
}

bool ConvexPolygon::Contains(Vector2 p) const
{
    const Rectangle& box = GetBounds();
    if (!IsValid() || p.x < box.left || p.x > box.right || p.y < box.top || p.y > box.bottom)
        return false;
    const auto sides = GetEdges();
    return std::all_of(sides.begin(), sides.end(), [p](const Edge& edge) { return edge.Distance(p) >= 0; });
}

bool ConvexPolygon::BoundsOverlap(const ConvexPolygon& other) const
{
    const Rectangle& a = GetBounds();
    const Rectangle& b = other.GetBounds();
    return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

ConvexPolygon::Side ConvexPolygon::Classify(const Rectangle& r) const
{
    if (!IsValid())
        return Side::Outside;
    Side side = Side::Inside;
    for (const Edge& edge : GetEdges())
    {
        int inside = 0;
        int outside = 0;
        for (const Vector2 corner : {Vector2{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}})
        {
            const int sign = SignWithTolerance(edge.Distance(corner), Tolerance);
            inside += sign > 0;
            outside += sign < 0;
        }
        if (outside > 0 && inside == 0)
            return Side::Outside;
        if (outside > 0)
            side = Side::Across;
    }
    return side;
}

ConvexPolygon ConvexPolygon::Intersection(const ConvexPolygon& other) const
{
    ConvexPolygon result;
    if (!IsValid() || !other.IsValid() || !BoundsOverlap(other))
        return result;
    result.vertices = other.vertices;
    for (const Edge& edge : GetEdges())
        result.vertices = ClipByEdge(result.vertices, edge, Tolerance);
    if (Area(result.vertices) <= Tolerance)
        result.vertices.clear();
    return result;
}

void ConvexPolygon::Clip(std::vector<Vertex>& fan) const
{
    for (const Edge& edge : GetEdges())
        fan = ClipByEdge(fan, edge, 0);
}
}
