#pragma once

#include "engine/ui/components/ComponentPath.h"

namespace Tavrel
{
// Walks along a path to one of its waypoints, or stands between two of them. Others set where it goes next.
class ComponentPathFollower : public ComponentVisual
{
public:
    Property<AsciiString> path{this, "path"};                      // to the ComponentPath, from here
    Property<uint32_t> nextWaypoint{this, "nextWaypoint", 0};      // where it walks to
    Property<float> travelPercentage{this, "travelPercentage", 0}; // where it stands, from the waypoint before to that
    Property<float> travelSpeed{this, "travelSpeed", 0};           // per second, either way; 0: it stands
    Property<float> travelDistanceTotal{this, "travelDistanceTotal", 0}; // from the path's start to where it is

    ComponentEvent<ComponentPath&, uint32_t /*waypoint*/> startedWalkingEvent{this, "OnStartedWalking"};
    ComponentEvent<ComponentPath&, uint32_t /*waypoint*/> arrivedEvent{this, "OnArrived"};

    void Update(float seconds) override;

private:
    ComponentPath* GetPath();
    void Stand(const ComponentPath& on);
    void Walk(ComponentPath& on, float seconds);

    GameCore::GameCoreEntityWeakPtr<ComponentPath> foundPath;
    AsciiString foundPathText; // that led to it
    bool isWalking = false;
};
}
