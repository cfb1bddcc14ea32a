/*
 * Lays a smooth curve through marker children and answers questions about places on it.
 * PerformLayout collects the markers, SampleCurve turns them into a list of points, and
 * MeasureSamples adds the distance along the path and the fraction of its length. The queries
 * below read that list, so they need a finished layout; an empty list means that there is no
 * usable path. Markers receive their own sample, which is how waypoints know their distance.
 */
#include "engine/ui/components/ComponentPath.h"

#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentPathPoint.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float Tolerance = 1e-4f;

const RegisterComponentType<ComponentPath, ComponentVisual> registration("ComponentPath");

// A quadratic curve through three points, at t = 0, 0.5 and 1.
class Arc
{
public:
    // The control point is chosen so that the curve passes through the middle at t = 0.5. In one
    // dimension, 0, 10 and 0 give a control of 20, and half of that is 10 again.
    Arc(Vector2 start, Vector2 middle, Vector2 end) : start(start), control(middle * 2 - (start + end) / 2), end(end) {}

    Vector2 At(float t) const { return start * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + end * (t * t); }

    // Stronger bends need more samples.
    int CountSamples(float screenScale) const
    {
        const Vector2 bend = start - control * 2 + end;
        // The fourth root of the squared length grows with the square root of the bend: a bend of
        // 40 at scale 1 gives 320 to the power of 0.25, about 4.2, so 5 samples. An even, straight
        // arc gets the minimum of 2.
        return int(Clamp(std::ceil(std::pow(bend.Dot(bend) * screenScale / 5, 0.25f)), 2, 256));
    }

private:
    Vector2 start;
    Vector2 control;
    Vector2 end;
};

// The part of the path between two markers. Except for the first and the last segment, two arcs cover it: the path
// blends from the one that ends here to the one that begins here.
struct Segment
{
    const Arc* ending = nullptr;
    const Arc* beginning = nullptr;

    Vector2 At(float t) const // 0 to 0.5
    {
        if (!ending)
            return beginning->At(t);
        // The ending arc runs through its second half while the beginning one runs through its
        // first. Both meet the markers at either end, and the weight moves from one to the other,
        // which avoids a kink at the markers.
        const Vector2 point = ending->At(0.5f + t);
        return beginning ? point * (1 - 2 * t) + beginning->At(t) * (2 * t) : point;
    }

    int CountSamples(float screenScale) const
    {
        return std::max(ending ? ending->CountSamples(screenScale) : 0,
                        beginning ? beginning->CountSamples(screenScale) : 0);
    }
};

PathMarker* AsMarker(Component* child)
{
    if (auto* waypoint = GameCore::Cast<ComponentPathWaypoint>(child))
        return waypoint;
    return GameCore::Cast<ComponentPathPoint>(child);
}

Vector3 GetScreenPoint(const ComponentVisual& marker) { return marker.GetWorldTransform().GetTranslation(); }
}

// The curve

void ComponentPath::PerformLayout()
{
    ComponentVisual::PerformLayout();
    isMeasured = true;
    samples.clear();

    std::vector<PathMarker*> markers;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (PathMarker* marker = AsMarker(child))
        {
            // SampleCurve reads the points back from the markers, so this has to come first. It
            // also replaces the distances of the previous layout.
            marker->SetPathSample({static_cast<ComponentVisual*>(child)->position->XY()});
            markers.push_back(marker);
        }
    if (markers.size() < 2)
        return;

    const std::vector<size_t> markerSamples = SampleCurve(markers);
    MeasureSamples();
    for (size_t i = 0; i < markers.size(); ++i)
        markers[i]->SetPathSample(samples[markerSamples[i]]);
    // Markers that all lie on one spot have no direction or length to divide by. Without samples,
    // SampleAt reports that there is no place.
    if (totalLength <= 0)
        samples.clear();
}

// Returns the index in the samples at which each marker lies. Two markers give a straight line;
// more give one arc for each three neighbours.
std::vector<size_t> ComponentPath::SampleCurve(std::span<PathMarker* const> markers)
{
    const auto pointOf = [markers](size_t i) { return markers[i]->GetPathSample().point; };
    samples.push_back({pointOf(0)});
    if (markers.size() == 2)
    {
        samples.push_back({pointOf(1)});
        return {0, 1};
    }

    std::vector<Arc> arcs;
    for (size_t i = 2; i < markers.size(); ++i)
        arcs.emplace_back(pointOf(i - 2), pointOf(i - 1), pointOf(i));

    const float screenScale = UserInterfaceManager::GetInstance().GetUniformLayoutScale();
    std::vector<size_t> markerSamples = {0};
    for (size_t i = 0; i + 1 < markers.size(); ++i)
    {
        // Four markers have two arcs and three segments: the first uses arc 0, the middle one
        // blends arcs 0 and 1, and the last uses arc 1.
        const Segment segment{i > 0 ? &arcs[i - 1] : nullptr, i < arcs.size() ? &arcs[i] : nullptr};
        // The start is in the list already. As an arc counts at least 2 samples, at least one step
        // remains, and the last step always lands on the next marker.
        const int steps = segment.CountSamples(screenScale) - (i == 0); // only the first segment includes its start
        for (int step = 1; step <= steps; ++step)
            samples.push_back({segment.At(0.5f * float(step) / float(steps))});
        markerSamples.push_back(samples.size() - 1);
    }
    return markerSamples;
}

void ComponentPath::MeasureSamples()
{
    // Adds up straight pieces between samples, beginning with the first sample's own distance.
    // There must be at least one sample.
    for (size_t i = 1; i < samples.size(); ++i)
        samples[i].distance = samples[i - 1].distance + (samples[i].point - samples[i - 1].point).Length();
    totalLength = samples.back().distance;
    if (totalLength > 0)
        for (PathSample& sample : samples)
            sample.position = sample.distance / totalLength;
}

// Places on it

ComponentPathWaypoint* ComponentPath::GetWaypoint(uint32_t index) const
{
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* waypoint = GameCore::Cast<ComponentPathWaypoint>(child); waypoint && index-- == 0)
            return waypoint;
    return nullptr;
}

std::optional<ComponentPath::Place> ComponentPath::SampleAt(float position) const
{
    if (samples.empty())
        return {};
    position = Clamp(position, 0, 1);
    const auto after =
        std::lower_bound(samples.begin() + 1, samples.end() - 1, position,
                         [](const PathSample& sample, float wanted) { return sample.position < wanted; });
    const PathSample& before = *(after - 1);
    const float gap = after->position - before.position;
    // Samples that coincide have no gap, and dividing by it would fail.
    const float part = gap > 0 ? (position - before.position) / gap : 0;
    const Vector2 point = before.point + (after->point - before.point) * part;
    return Place{GetWorldTransform().TransformPoint(Vector3{point.x, point.y, 0}),
                 before.distance + (after->distance - before.distance) * part};
}

std::optional<Vector3> ComponentPath::GetPointAtDistance(float distance) const
{
    const std::optional<Place> place = totalLength > 0 ? SampleAt(distance / totalLength) : std::nullopt;
    return place ? std::optional(place->point) : std::nullopt;
}

std::optional<ComponentPath::Place> ComponentPath::GetPointBetweenWaypoints(uint32_t index, float fraction) const
{
    const auto placeOf = [](const ComponentPathWaypoint& waypoint) {
        return Place{GetScreenPoint(waypoint), waypoint.GetPathSample().distance};
    };

    const ComponentPathWaypoint* target = GetWaypoint(index);
    // Index 0 has no predecessor, so the first waypoint itself is returned whatever the fraction.
    // An index one past the last waypoint gives the last one.
    const ComponentPathWaypoint* previous = index > 0 ? GetWaypoint(index - 1) : target;
    if (!previous) // without it there is no target either
        return {};
    fraction = Clamp(fraction, 0, 1);
    if (!target || target == previous || NearlyZero(fraction, Tolerance))
        return placeOf(*previous);
    if (NearlyEqual(fraction, 1, Tolerance))
        return placeOf(*target);
    // Blends along the path and not in a straight line: halfway between 0.2 and 0.6 is the point
    // at 0.4 of the length.
    return SampleAt(previous->GetPathFraction() * (1 - fraction) + target->GetPathFraction() * fraction);
}

std::optional<ComponentPath::Step> ComponentPath::MoveTowardsWaypoint(uint32_t index, float currentDistance,
                                                                      float step) const
{
    const ComponentPathWaypoint* waypoint = GetWaypoint(index);
    if (!waypoint)
        return {};
    const float target = waypoint->GetPathSample().distance;
    const float start = Clamp(currentDistance, 0, totalLength);
    if (NearlyEqual(start, target, Tolerance))
        return Step{{GetScreenPoint(*waypoint), target}, true};

    // The sign of the step is ignored, as the direction follows from the target. From 30 towards
    // 10, a step of 5 leads to 25, while a step of 25 stops at 10 and counts as arrived.
    const bool hasArrived = std::abs(step) >= std::abs(target - start);
    const float distance = hasArrived ? target : start + float(Sign(target - start)) * std::abs(step);
    const std::optional<Vector3> point = GetPointAtDistance(distance);
    return point ? std::optional(Step{{*point, distance}, hasArrived}) : std::nullopt;
}
}
