#pragma once

#include "engine/core/Vector.h"

#include <cstdint>

namespace Tavrel
{
class Component;

// A finger on the screen, or the mouse pointer. Positions are in screen pixels.
struct UITouchInfo
{
    uint32_t id = 0; // unique while the program runs; 0: unused
    bool isDown = false;
    Vector2 position;
    Vector2 previousPosition; // position at the start of the frame, or where the touch began
    Vector2 pressPosition;
    uint64_t pressMilliseconds = 0;
    Component* owner = nullptr; // the component that has claimed it
};
}
