#pragma once

#include "engine/core/Vector.h"

#include <cstdint>
#include <string>

namespace Tavrel
{
// An input event for the interface.
struct UIInputEvent
{
    enum class Kind
    {
        KeyDown, // keyboard or controller
        KeyUp,
        TouchDown,
        TouchMoved,
        TouchUp,
        Text
    };

    Kind kind = Kind::TouchDown;
    int key = 0;
    uint32_t touchId = 0;
    Vector2 position;   // in pixels of the screen
    bool isTap = false; // the touch was short and hardly moved
    std::string text;
};
}
