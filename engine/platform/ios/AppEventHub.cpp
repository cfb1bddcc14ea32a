/*
 * Connects the platform's numbers for orientations with the hub's events. Questions about rotation
 * go to the listeners through orientationQuery, and the notifications are translated and passed
 * on.
 */
#include "engine/platform/ios/AppEventHub.h"

namespace Tavrel
{
namespace
{
Orientation FromPlatform(int value)
{
    switch (value)
    {
    case 1: return Orientation::Portrait;
    case 2: return Orientation::PortraitUpsideDown;
    case 3: return Orientation::LandscapeRight;
    // Any number other than 1 to 3 ends up here, not just 4.
    default: return Orientation::LandscapeLeft;
    }
}
}

AppEventHub& GetAppEventHub()
{
    static AppEventHub* const hub = new AppEventHub; // never destroyed: listeners may unsubscribe until the end
    return *hub;
}

int GetSupportedOrientationMask()
{
    struct Row
    {
        Orientation orientation;
        int bit;
    };
    // Each bit is 1 shifted by the platform's number, so LandscapeLeft, number 4, has 16. If both
    // landscape orientations are allowed, the mask is 24.
    constexpr Row Rows[] = {{Orientation::LandscapeLeft, 16},
                            {Orientation::LandscapeRight, 8},
                            {Orientation::Portrait, 2},
                            {Orientation::PortraitUpsideDown, 4}};
    int mask = 0;
    for (const Row& row : Rows)
        if (IsOrientationAllowed(row.orientation))
            mask |= row.bit;
    return mask;
}

bool ShouldAutorotate() { return GetSupportedOrientationMask() != 0; }

bool IsOrientationAllowed(Orientation orientation)
{
    // Without listeners the flag stays set, so each orientation is allowed and the mask is 30.
    bool isAllowed = true;
    GetAppEventHub().orientationQuery(orientation, isAllowed);
    return isAllowed;
}

void NotifyRotationStarting(int next, int current, float seconds)
{
    GetAppEventHub().willRotate(FromPlatform(next), FromPlatform(current), seconds);
}

void NotifyRotationFinished(int current, int previous)
{
    GetAppEventHub().didRotate(FromPlatform(current), FromPlatform(previous));
}
}
