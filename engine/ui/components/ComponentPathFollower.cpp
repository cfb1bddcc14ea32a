/*
 * Moves a component along a path in each update. At a speed near zero it takes the place that the
 * percentage gives between two waypoints; otherwise it steps towards the next waypoint. Both ways
 * store the distance from the start, so walking goes on from where standing left off. Nothing
 * moves until the path is found and measured.
 */
#include "engine/ui/components/ComponentPathFollower.h"

#include "engine/core/MathHelpers.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentPathFollower, ComponentVisual> registration("ComponentPathFollower",
                                                                                 {.isDrawn = TakesPart::No});
}

// Keeps using the path that it has found, even if that is renamed or moved.
ComponentPath* ComponentPathFollower::GetPath()
{
    // Searches again when the text has changed or the weak reference no longer has a component.
    if (!foundPath || foundPathText != *path)
    {
        foundPath = FindComponent<ComponentPath>(*path);
        foundPathText = path;
    }
    return foundPath.Get();
}

void ComponentPathFollower::Update(float seconds)
{
    constexpr float Slowest = 1e-4f;

    ComponentVisual::Update(seconds);
    if (path->IsEmpty())
        return;
    Wake(); // the path may have moved
    ComponentPath* on = GetPath();
    if (!on || !on->IsMeasured())
        return;
    if (NearlyZero(travelSpeed, Slowest))
        Stand(*on);
    else
        Walk(*on, seconds);
}

void ComponentPathFollower::Stand(const ComponentPath& on)
{
    if (const auto place = on.GetPointBetweenWaypoints(nextWaypoint, travelPercentage / 100))
    {
        SetScreenPosition(place->point);
        travelDistanceTotal = place->distance;
    }
}

void ComponentPathFollower::Walk(ComponentPath& on, float seconds)
{
    const uint32_t waypoint = nextWaypoint;
    const auto step = on.MoveTowardsWaypoint(waypoint, travelDistanceTotal, seconds * travelSpeed);
    if (!step)
        return;
    SetScreenPosition(step->point);
    travelDistanceTotal = step->distance;
    // Goes on only when the state changes: walking and arrived, or standing and not arrived. The
    // frames in between raise no event.
    if (isWalking != step->hasArrived)
        return;
    isWalking = !step->hasArrived;
    (isWalking ? startedWalkingEvent : arrivedEvent)(*this, on, waypoint);
}
}
