#pragma once

#include "engine/core/Vector.h"

#include <cstdint>
#include <string>

namespace Tavrel
{
// What the player did, as the interface takes it.
struct UIInputEvent
{
    enum class Kind
    {
        KeyDown, // of the keyboard or a controller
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
    bool isTap = false; // a touch that went up shortly after it came down, and near there
    std::string text;
};
}
