#pragma once

#include "engine/core/Vector.h"

#include <cstdint>

namespace Tavrel
{
class Component;

// A finger on the screen, or the pointer. Positions are in pixels of the screen.
struct UITouchInfo
{
    uint32_t id = 0; // unique while the program runs; 0: unused
    bool isDown = false;
    Vector2 position;
    Vector2 previousPosition; // at the start of the frame, or where it went down
    Vector2 pressPosition;
    uint64_t pressMilliseconds = 0;
    Component* owner = nullptr; // the component that claimed it
};
}
