/*
 * Builds a slice as a fan of triangles around the centre, then adds thin quads that fade to
 * transparent along the rim and the two straight sides. The geometry is made on a circle with the
 * radius 1 and stretched to the component's rectangle and its picture. The width of the fading
 * strips depends on the size on screen, so a new outline needs new triangles, just as new angles
 * do.
 */
#include "engine/ui/components/ComponentPieChartSegment.h"

#include "engine/core/MathHelpers.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentPieChartSegment, ComponentTriangleList> registration("ComponentPieChartSegment");
}

void ComponentPieChartSegment::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTriangleList::OnPropertyChanged(property);
    if (&property == &width || &property == &height || &property == &origin || &property == &originFromCenter ||
        &property == &pieChartAngleStart || &property == &pieChartAngleEnd)
        MarkTrianglesDirty();
}

void ComponentPieChartSegment::OnOutlineChanged()
{
    ComponentTriangleList::OnOutlineChanged();
    MarkTrianglesDirty(); // the soft edge is as wide as a pixel
}

void ComponentPieChartSegment::BuildTriangles(std::vector<Vertex>& triangles)
{
    constexpr float SmallestSweep = 1e-4f;
    constexpr float FullTurn = 360;
    constexpr float SegmentsPerDegree = 64 / FullTurn;
    constexpr float MinSegments = 2;
    constexpr float MaxSegments = 6400;

    const auto [start, end] = std::minmax(pieChartAngleStart.GetValue(), pieChartAngleEnd.GetValue());
    const float sweep = end - start;
    // Equal angles give no triangles, nor do infinite ones or NaN, for which no segment count
    // could be calculated.
    if (!std::isfinite(sweep) || sweep < SmallestSweep)
        return;

    const Rectangle rect = GetLocalRect();
    const Rectangle picture = GetTexCoordRect();
    const Vector3 onScreen = GetWorldTransform().GetScale();
    // The mean of the two half axes: 100 by 60 pixels give 25 + 15 = 40, so halfPixel is 0.0125 of
    // the radius. The lower limit of 1 keeps the next division finite.
    const float radius = std::max((rect.Width() * onScreen.x + rect.Height() * onScreen.y) / 4, 1.0f); // in pixels
    const float halfPixel = 0.5f / radius;

    // From a circle around 0, 0 with the radius 1
    const auto at = [&](Vector2 place, float alpha = 255)
    {
        const Vector2 part = (place + Vector2::One) / 2;
        const Vector2 point = rect.Position() + part * rect.Size();
        return Vertex{.position = {point.x, point.y, 0},
                      .texCoords = picture.Position() + part * picture.Size(),
                      .colour = {255, 255, 255, alpha}};
    };
    const auto towards = [](float degrees) {
        return Vector2{std::cos(degrees * RadiansPerDegree), std::sin(degrees * RadiansPerDegree)};
    };

    // 270 degrees give 48 segments; 5 degrees would give 0.9 and are raised to 2.
    const int count = int(Clamp(sweep * SegmentsPerDegree, MinSegments, MaxSegments) + 0.5f);
    const Vertex centre = at(Vector2::Zero);
    Vector2 previous = towards(start);
    for (int i = 1; i <= count; ++i)
    {
        const Vector2 next = towards(start + sweep * float(i) / float(count));
        const Vertex from = at(previous * (1 - halfPixel));
        const Vertex to = at(next * (1 - halfPixel));
        triangles.insert(triangles.end(), {centre, from, to});
        AddQuad(triangles, from, at(previous * (1 + halfPixel), 0), at(next * (1 + halfPixel), 0), to);
        previous = next;
    }
    // A full circle has no straight sides to soften.
    if (sweep >= FullTurn)
        return;
    const auto addSide = [&](Vector2 rim, Vector2 outwards)
    {
        const Vector2 edge = outwards * (2 * halfPixel);
        AddQuad(triangles, centre, at(rim * (1 - halfPixel)), at(rim * (1 - halfPixel) + edge, 0), at(edge, 0));
    };
    const Vector2 first = towards(start);
    const Vector2 last = towards(end);
    // Both normals point away from the slice: at a start of 0 degrees the rim is at 1, 0 and the
    // normal is 0, -1, which is up, while the slice goes on downwards.
    addSide(first, {first.y, -first.x});
    addSide(last, {-last.y, last.x});
}
}
