/*
 * Draws the picture as a grid of quads and shifts the grid points that lie within a moving ring.
 * Update advances the ring and marks the triangles dirty; BuildTriangles interpolates the points
 * between the corners and passes each through Displace. Only positions are shifted, not texture
 * coordinates, and that bends the picture.
 */
#include "engine/ui/components/ComponentDistortionMesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float RestartSeconds = 5;
constexpr float RadiusPerSecond = 250;
constexpr float RingWidth = 200;
constexpr float LargestPush = 7.5f;
constexpr Vector2 Centre = {0.5f, 0.5f};

const RegisterComponentType<ComponentDistortionMesh, ComponentTriangleList> registration("ComponentDistortionMesh");

// At least two points, since BuildTriangles divides by the count minus one.
size_t ToPointCount(uint32_t value) { return std::clamp(value, 2u, 512u); }
}

void ComponentDistortionMesh::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTriangleList::OnPropertyChanged(property);
    if (&property == &gridColumns || &property == &gridRows || &property == &width || &property == &height ||
        &property == &origin || &property == &originFromCenter)
        MarkTrianglesDirty();
}

void ComponentDistortionMesh::Update(float seconds)
{
    ComponentTriangleList::Update(seconds);
    elapsed += seconds;
    radius += RadiusPerSecond * seconds;
    if (elapsed > RestartSeconds)
        elapsed = radius = 0;
    MarkTrianglesDirty();
    Wake();
}

Vertex ComponentDistortionMesh::Displace(Vertex vertex) const
{
    const Vector2 fromCentre = vertex.position.XY() - Centre;
    const float distance = fromCentre.Length();
    // The ring reaches half of RingWidth to both sides of radius. With radius 250, a point at
    // distance 300 has part 0.75 and moves outwards by sin(0.25 pi) * 7.5, about 5.3.
    const float part = (distance - radius) / RingWidth + 0.5f; // 0 at the ring's inner edge, 1 at the outer one
    // A point at distance 0 has no direction and would divide by zero below.
    if (radius == 0 || distance == 0 || part < 0 || part > 1)
        return vertex;
    const Vector2 push = fromCentre * (std::sin((1 - part) * std::numbers::pi_v<float>) * LargestPush / distance);
    vertex.position += Vector3{push.x, push.y, 0};
    return vertex;
}

void ComponentDistortionMesh::BuildTriangles(std::vector<Vertex>& triangles)
{
    const Rectangle rect = GetLocalRect();
    if (rect.IsEmpty())
        return;
    const auto corners = MakeQuad(rect, GetTexCoordRect());
    const size_t columns = ToPointCount(gridColumns);
    const size_t rows = ToPointCount(gridRows);
    // Six vertices for each cell: 8 by 8 points make 7 by 7 cells, so 294 vertices.
    triangles.reserve((columns - 1) * (rows - 1) * 6);

    std::vector<Vertex> above;
    std::vector<Vertex> row(columns);
    for (size_t y = 0; y < rows; ++y)
    {
        const float down = float(y) / float(rows - 1);
        const Vertex left = corners[0].Towards(corners[3], down);
        const Vertex right = corners[1].Towards(corners[2], down);
        for (size_t x = 0; x < columns; ++x)
            row[x] = Displace(left.Towards(right, float(x) / float(columns - 1)));
        // The first row has none above it, so it adds no quads.
        for (size_t x = 1; x < columns && !above.empty(); ++x)
            AddQuad(triangles, above[x - 1], above[x], row[x], row[x - 1]);
        above = row;
    }
}
}
