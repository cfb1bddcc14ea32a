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

void ComponentPieChartSegment::BuildTriangles(std::vector<Vertex>& triangles)
{
    constexpr float SmallestSweep = 1e-4f;
    constexpr float SegmentsPerDegree = 64 / 360.0f;
    constexpr float MinSegments = 2;
    constexpr float MaxSegments = 6400;

    const auto [start, end] = std::minmax(pieChartAngleStart.GetValue(), pieChartAngleEnd.GetValue());
    const float sweep = end - start;
    if (!std::isfinite(sweep) || sweep < SmallestSweep)
        return;

    const Rectangle rect = GetLocalRect();
    const Rectangle picture = GetTexCoordRect();
    const auto at = [&](Vector2 onUnitCircle)
    {
        const Vector2 part = (onUnitCircle + Vector2::One) / 2;
        const Vector2 point = rect.Position() + part * rect.Size();
        return Vertex{.position = {point.x, point.y, 0}, .texCoords = picture.Position() + part * picture.Size()};
    };
    const auto atRim = [&at](float degrees) {
        return at({std::cos(degrees * RadiansPerDegree), std::sin(degrees * RadiansPerDegree)});
    };

    const int count = int(Clamp(sweep * SegmentsPerDegree, MinSegments, MaxSegments) + 0.5f);
    const Vertex centre = at(Vector2::Zero);
    Vertex previous = atRim(start);
    for (int i = 1; i <= count; ++i)
    {
        const Vertex next = atRim(start + sweep * float(i) / float(count));
        triangles.insert(triangles.end(), {centre, previous, next});
        previous = next;
    }
}
}
