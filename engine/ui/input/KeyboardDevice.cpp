/*
 * Collects key changes between polls and reports the state of the keys in each poll together with
 * that of the poll before.
 */
#include "engine/ui/input/KeyboardDevice.h"

namespace Tavrel
{
void KeyboardDevice::KeyChanged(App::Key key, bool isDown)
{
    const auto code = size_t(GetInputCode(key));
    held[code] = isDown;
    if (isDown)
        tapped[code] = true;
}

void KeyboardDevice::Poll(float)
{
    previous = current;
    // A key pressed and released since the last poll is only in tapped, and so is down for this
    // one poll.
    current = held | tapped;
    tapped.reset();
    for (int code = 1; code <= InputCode::LastKey; ++code)
        DispatchButton(code, current[size_t(code)], previous[size_t(code)]);
}

void KeyboardDevice::Reset() { held = tapped = previous = current = {}; }
}
