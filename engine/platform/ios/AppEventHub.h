#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"
#include "platform/app/Key.h"

namespace Tavrel
{
struct NotificationInfo;

enum class Orientation
{
    Portrait,
    PortraitUpsideDown,
    LandscapeLeft,
    LandscapeRight
};

// What happens to the device and the window, for engine and game code that doesn't know them. Main thread.
class AppEventHub
{
public:
    Event<> enteredBackground;
    Event<> enteringForeground;
    Event<> waiting; // fired 60 times per second in the background, where there are no frames
    Event<> resignedActive;
    Event<> becameActive;
    bool isActive = true; // between these two, the player looks at something else
    Event<int> memoryWarning;

    Event<const AsciiString& /*url*/, const AsciiString& /*source*/> openUrl;
    bool isUrlRefused = false; // listeners of openUrl can set it
    Event<const NotificationInfo&> notification;

    // A touch is reported when it begins, in each frame while it is held, and when it ends. Its identity is never 0;
    // positions are from 0 to 1.
    Event<uint32_t /*touch*/, bool /*isDown*/, float /*x*/, float /*y*/> touched;
    Event<float /*x*/, float /*y*/> mouseMoved;                               // even without a button
    Event<float /*x*/, float /*y*/, int /*right*/, int /*down*/> wheelTurned; // by so many notches
    Event<App::Key, bool /*isDown*/> keyChanged;                              // except keys that edit a text

    Event<Orientation, bool& /*isAllowed*/> orientationQuery; // listeners can clear the flag
    Event<Orientation /*next*/, Orientation /*current*/, float /*seconds*/> willRotate;
    Event<Orientation /*current*/, Orientation /*previous*/> didRotate;
};

AppEventHub& GetAppEventHub();

// For the platform, which has numbers for orientations: 1 upright, 2 upside down, 3 and 4 landscape. A mask has a bit
// for each.
int GetSupportedOrientationMask();
bool ShouldAutorotate();
bool IsOrientationAllowed(Orientation orientation);
void NotifyRotationStarting(int next, int current, float seconds);
void NotifyRotationFinished(int current, int previous);
}
