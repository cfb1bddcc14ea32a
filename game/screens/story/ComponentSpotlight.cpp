/*
 * Fills everything around a circle at the component's origin with triangles and leaves the circle
 * itself open. A new width marks the triangles dirty, and BuildTriangles makes them again from the
 * current width.
 */
#include "engine/ui/components/ComponentTriangleList.h"

#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
// The darkness around a round light as wide as the component. It is one component, since several would show where they
// meet.
class ComponentSpotlight final : public ComponentTriangleList
{
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override
    {
        ComponentTriangleList::OnPropertyChanged(property);
        // Properties are told apart by address, not by name.
        if (&property == &width)
            MarkTrianglesDirty();
    }

    void BuildTriangles(std::vector<Vertex>& triangles) override
    {
        constexpr int SegmentsInCorner = 24;
        constexpr float Reach = 1200; // beyond every display, wherever the light is

        const float radius = width / 2;
        const auto at = [](float x, float y) {
            return Vertex{.position = {x, y, 0}, .texCoords = {}, .colour = {255, 255, 255, 255}};
        };
        const auto addBox = [&](float left, float top, float right, float bottom)
        { AddQuad(triangles, at(left, top), at(right, top), at(right, bottom), at(left, bottom)); };
        // The four boxes leave a square hole from -radius to radius. With a width of 200, the top
        // one ends at y = -100. They share edges but don't overlap.
        addBox(-Reach, -Reach, Reach, -radius);
        addBox(-Reach, -radius, -radius, radius);
        addBox(radius, -radius, Reach, radius);
        addBox(-Reach, radius, Reach, Reach);
        for (const Vector2 corner : {Vector2{-1, -1}, Vector2{1, -1}, Vector2{1, 1}, Vector2{-1, 1}})
        {
            const auto onCircle = [&](int segment)
            {
                const float angle = std::numbers::pi_v<float> / 2 * float(segment) / float(SegmentsInCorner);
                return at(corner.x * radius * std::cos(angle), corner.y * radius * std::sin(angle));
            };
            // A fan around the corner of the square fills what lies between it and the arc. At
            // segment 12 the angle is 45 degrees, so a radius of 100 gives about 71, 71.
            for (int i = 0; i < SegmentsInCorner; ++i)
                triangles.insert(triangles.end(),
                                 {at(corner.x * radius, corner.y * radius), onCircle(i), onCircle(i + 1)});
        }
    }
};

const RegisterComponentType<ComponentSpotlight, ComponentTriangleList> registration("ComponentSpotlight");
}
}
