#pragma once

#include "engine/ui/input/InputDevice.h"

namespace Tavrel
{
class TouchScreenDevice;

// Follows the newest finger as if it were a mouse.
class TouchPointerDevice : public InputDevice
{
public:
    explicit TouchPointerDevice(const TouchScreenDevice& screen) : screen(screen) {}

    void Poll(float seconds) override;
    void Reset() override;
    bool IsButtonDown(int code) const override;
    bool WasButtonDown(int code) const override;

private:
    const TouchScreenDevice& screen;
    uint32_t followed = 0; // the touch; 0 for none
    bool isDown = false;
    bool wasDown = false;
    Vector2 last;
};
}
