#pragma once

#include "engine/ui/input/InputEventRouter.h"

namespace Tavrel
{
// Base of all that the player can touch, press or push. The input manager owns the devices and polls them once a frame;
// then they report what has changed.
class InputDevice : public InputEventRouter
{
public:
    virtual void Start() {}
    virtual void Poll(float seconds) = 0;
    virtual void Reset() {}                              // forgets what is down
    virtual bool IsPointerSink() const { return false; } // the manager's own pointer is reported through it

    // By InputCode, over all controllers of the device
    virtual bool IsButtonDown(int /*code*/) const { return false; }
    virtual bool WasButtonDown(int /*code*/) const { return false; } // at the poll before
    bool IsButtonPressed(int code) const { return IsButtonDown(code) && !WasButtonDown(code); }
};
}
