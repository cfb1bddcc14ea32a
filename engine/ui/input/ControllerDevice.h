#pragma once

#include "engine/core/AsciiString.h"
#include "engine/ui/input/InputDevice.h"

namespace Tavrel
{
// A device that stands for controllers, each at its own place. This one has none.
class ControllerDevice : public InputDevice
{
public:
    enum class Type
    {
        Standard, // without sticks
        Extended,
        None,
        Other
    };

    void Poll(float) override {}

    virtual int GetControllerCount() const { return 0; }
    virtual int GetMaxControllers() const { return 0; }
    virtual Type GetControllerType(int /*place*/) const { return Type::Other; }
    virtual AsciiString GetControllerName(int /*place*/) const { return {}; }
    virtual bool IsControllerConnected(int /*place*/) const { return false; }

    virtual bool IsButtonDownOn(int /*code*/, int /*place*/) const { return false; }
    virtual bool WasButtonDownOn(int /*code*/, int /*place*/) const { return false; }
    bool IsButtonPressedOn(int code, int place) const
    {
        return IsButtonDownOn(code, place) && !WasButtonDownOn(code, place);
    }
    virtual float GetAxisValueOn(int /*code*/, int /*place*/) const { return 0; }
    virtual float GetAxisValue(int /*code*/) const { return 0; } // of the controller that pushes it farthest

    // Holds a button down, for what is reported as a single press.
    virtual void Latch(int /*code*/, int /*place*/) {}
    virtual void Unlatch(int /*code*/, int /*place*/) {}
};
}
