#pragma once

#include "engine/ui/components/ComponentPath.h"

namespace Tavrel
{
// Moves along a path from waypoint to waypoint. Other code sets the next waypoint.
class ComponentPathFollower : public ComponentVisual
{
public:
    Property<AsciiString> path{this, "path"};                 // path to the ComponentPath, relative to this component
    Property<uint32_t> nextWaypoint{this, "nextWaypoint", 0}; // index of the waypoint that it moves to
    Property<float> travelPercentage{this, "travelPercentage", 0}; // progress from the previous waypoint
    Property<float> travelSpeed{this, "travelSpeed", 0};           // per second, in either direction; 0: doesn't move
    Property<float> travelDistanceTotal{this, "travelDistanceTotal", 0}; // distance from the path's start

    ComponentEvent<ComponentPath&, uint32_t /*waypoint*/> startedWalkingEvent{this, "OnStartedWalking"};
    ComponentEvent<ComponentPath&, uint32_t /*waypoint*/> arrivedEvent{this, "OnArrived"};

    void Update(float seconds) override;

private:
    ComponentPath* GetPath();
    void Stand(const ComponentPath& on);
    void Walk(ComponentPath& on, float seconds);

    GameCore::GameCoreEntityWeakPtr<ComponentPath> foundPath;
    AsciiString foundPathText; // the value of `path` for which the component was found
    bool isWalking = false;
};
}
