#pragma once

#include "engine/ui/input/InputDevice.h"

namespace Tavrel
{
// Through it the input manager reports the pointer that code moves.
class PointerDevice : public InputDevice
{
public:
    void Poll(float) override {}
    bool IsPointerSink() const override { return true; }
};
}
