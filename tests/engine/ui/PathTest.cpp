/*
 * Sends a follower along a curved path and checks its distance, its position and its arrival
 * event. The path measures its markers into a curve, and the follower turns its distance or
 * percentage into a place on it during each frame. The second half changes the path and the
 * follower's properties while it stands still, and ends with a path that can't be used.
 */
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentPathFollower.h"
#include "engine/ui/components/ComponentPathPoint.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
using Paths = InterfaceFixture;

// The follower comes first in the tree. It must keep its position until the path has been measured.
TEST_F(Paths, LeadFollowersFromWaypointToWaypoint)
{
    // Only waypoints are numbered: a, b and c are 0, 1 and 2. The bend shapes the curve without a
    // number, and the plain visual is ignored.
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentPathFollower' Id='walker'><property name='path' value=':path'/>"
        "  <property name='nextWaypoint' value='2'/><property name='travelSpeed' value='-60'/>"
        "  <property name='travelDistanceTotal' value='40'/></component>"
        "<component type='ComponentPath' Id='path'><property name='position' value='100,50,0'/>"
        "  <component type='ComponentPathWaypoint' Id='a'/>"
        "  <component type='ComponentPathPoint' Id='bend'><property name='position' value='60,80,0'/></component>"
        "  <component type='ComponentVisual' Id='other'><property name='position' value='500,0,0'/></component>"
        "  <component type='ComponentPathWaypoint' Id='b'><property name='position' value='120,0,0'/></component>"
        "  <component type='ComponentPathWaypoint' Id='c'><property name='position' value='200,0,0'/></component>"
        "</component>");
    auto& walker = *screen.FindComponent<ComponentPathFollower>("walker");
    auto& path = *screen.FindComponent<ComponentPath>("path");
    int arrivals = 0;
    walker.arrivedEvent.Add([&](Component&, ComponentPath&, uint32_t waypoint) { arrivals += waypoint == 2; });

    // The curve passes through all its markers, and is longer than the straight line.
    const PathSample bend = screen.FindComponent<ComponentPathPoint>("path.bend")->GetPathSample();
    const float length = path.GetWaypoint(2)->GetPathSample().distance;
    EXPECT_GT(bend.distance, 100);
    // The straight lines between the markers measure 100, 100 and 80.
    EXPECT_GT(length, 280);
    EXPECT_LT(length, 400);
    const Vector2 onBend = path.SampleAt(bend.position)->point.XY();
    EXPECT_TRUE(NearlyEqual(onBend, path.LocalToScreen({60, 80}), 0.1f)) << onBend.x << ", " << onBend.y;
    EXPECT_FALSE(path.GetWaypoint(3));

    // Read back instead of taken as 40, since the first frames may have moved the walker already.
    const float start = walker.travelDistanceTotal;
    EXPECT_GE(start, 40);
    RunFrames(60);
    // The speed is negative, yet the distance grows: the next waypoint decides the direction.
    EXPECT_NEAR(walker.travelDistanceTotal, start + 60, 0.1f);
    EXPECT_EQ(arrivals, 0);
    // At 60 per second, 420 frames cover more than the longest length allowed above, so the walker
    // must have arrived. It stops exactly at the waypoint and reports it once.
    RunFrames(360);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(walker.travelDistanceTotal, length);
    EXPECT_TRUE(NearlyEqual(walker.position->XY(), {300, 50}, 0.1f));

    // Even while it stands, it follows changes of the path.
    walker.travelSpeed = 0;
    walker.travelPercentage = 50;
    path.GetWaypoint(0)->position = Vector3{120, 100, 0};
    UserInterfaceManager::GetInstance().RemoveComponent(path.FindChild("bend"));
    UserInterfaceManager::GetInstance().RemoveComponent(path.FindChild("c"));
    // With c removed, waypoint 2 no longer exists.
    walker.nextWaypoint = 1;
    RunFrames(3);
    // What is left is a straight line from {120, 100} to {120, 0}. Its middle is {120, 50}, and
    // the path's own position adds {100, 50}.
    EXPECT_TRUE(NearlyEqual(walker.position->XY(), {220, 100}, 0.1f));
    EXPECT_NEAR(walker.travelDistanceTotal, 50, 0.1f);
    walker.travelPercentage = 100;
    RunFrames(3);
    EXPECT_NEAR(walker.travelDistanceTotal, 100, 0.1f); // it would start walking from there
    walker.travelPercentage = 50;
    RunFrames(3);

    walker.path = ":path.other"; // that isn't a path
    walker.travelPercentage = 0;
    RunFrames(2);
    // Without a usable path the walker stays where it was, even though its percentage has changed.
    EXPECT_TRUE(NearlyEqual(walker.position->XY(), {220, 100}, 0.1f));
}
}
