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

// What the device tells the program, for engine and game code that doesn't know the window. All of it happens on the
// main thread.
class AppEventHub
{
public:
    Event<> enteredBackground;
    Event<> enteringForeground;
    Event<> waiting; // 60 times a second in the background, where there are no frames
    Event<> resignedActive;
    Event<> becameActive;
    Event<int> memoryWarning;

    Event<const AsciiString& /*url*/, const AsciiString& /*source*/> openUrl;
    bool isUrlRefused = false; // for listeners of openUrl to set
    Event<const NotificationInfo&> notification;

    // A touch is reported when it begins, once a frame while it is held, and when it ends. Its identity is never 0, and
    // positions run from 0 to 1.
    Event<uint32_t /*touch*/, bool /*isDown*/, float /*x*/, float /*y*/> touched;
    Event<App::Key, bool /*isDown*/> keyChanged; // without the keys that edit a text

    Event<Orientation, bool& /*isAllowed*/> orientationQuery; // listeners clear the flag
    Event<Orientation /*next*/, Orientation /*current*/, float /*seconds*/> willRotate;
    Event<Orientation /*current*/, Orientation /*previous*/> didRotate;
};

AppEventHub& GetAppEventHub();

// The platform's own numbers for orientations: 1 upright, 2 upside down, 3 and 4 landscape. A mask has their bits.
int GetSupportedOrientationMask();
bool ShouldAutorotate();
bool IsOrientationAllowed(Orientation orientation);
void NotifyRotationStarting(int next, int current, float seconds);
void NotifyRotationFinished(int current, int previous);
}
