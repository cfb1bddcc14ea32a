#pragma once

#include "platform/app/Key.h"

#include <string_view>

namespace Tavrel
{
// Everything on a device that can be pressed, pushed or touched has a number. Screens and the file of bindings call it
// by name, see FindInputCode. Up to sixteen touches and three axes have numbers that follow the first one's.
namespace InputCode
{
enum : int
{
    None = 0,

    // Keys, from here to LastKey
    Escape = 1,
    Return = 29,
    Space = 58,
    Up = 95,
    Left = 97,
    Right = 98,
    Down = 100,
    LastKey = 107,

    MouseButton1 = 126,
    MouseAxisX = 134,
    MouseAxisY = 135,
    Touch1 = 137,
    TouchAxisX1 = 153,
    TouchAxisY1 = 169,

    // Of controllers, from here to RightTrigger
    PadUp = 219,
    PadDown,
    PadLeft,
    PadRight,
    PadA,
    PadB,
    PadX,
    PadY,
    PadLeftShoulder,
    PadRightShoulder,
    PadPause,
    PadStart,
    PadSelect,
    PadLeftStick,
    PadRightStick,
    PadLeftX,
    PadLeftY,
    PadRightX,
    PadRightY,
    PadLeftTrigger,
    PadRightTrigger,

    Pointer = 240 // events that carry a whole touch
};
}

int FindInputCode(std::string_view name); // without regard to case; 0 for an unknown name
int GetInputCode(App::Key key);           // 0 for keys that the game doesn't know

constexpr bool IsKeyCode(int code) { return code > 0 && code <= InputCode::LastKey; }
constexpr bool IsControllerCode(int code) { return code >= InputCode::PadUp && code <= InputCode::PadRightTrigger; }
}
