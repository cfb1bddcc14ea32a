#pragma once

#include "engine/ui/components/ComponentPathWaypoint.h"

namespace Tavrel
{
// A smooth curve through its children of the types ComponentPathWaypoint and ComponentPathPoint, in their order. The
// curve itself is invisible; a ComponentPathFollower moves along it.
//
// The curve is calculated with the layout. Points are in screen coordinates; a path without length has none.
class ComponentPath : public ComponentVisual
{
public:
    struct Place
    {
        Vector3 point;
        float distance = 0; // along the curve from its start
    };
    struct Step : Place
    {
        bool hasArrived = false;
    };

    bool IsMeasured() const { return isMeasured; }            // false before the first layout
    ComponentPathWaypoint* GetWaypoint(uint32_t index) const; // counts waypoints only; null after the last one

    std::optional<Place> SampleAt(float position) const; // 0 to 1
    std::optional<Vector3> GetPointAtDistance(float distance) const;
    // A place between the previous waypoint (0) and this one (1)
    std::optional<Place> GetPointBetweenWaypoints(uint32_t index, float fraction) const;
    std::optional<Step> MoveTowardsWaypoint(uint32_t index, float currentDistance, float step) const;

    void PerformLayout() override;

private:
    std::vector<size_t> SampleCurve(std::span<PathMarker* const> markers); // returns the index of each marker's sample
    void MeasureSamples();

    std::vector<PathSample> samples; // empty, or at least two
    float totalLength = 0;
    bool isMeasured = false;
};
}
