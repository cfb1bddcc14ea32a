#pragma once

#include "platform/app/Key.h"

#include <string_view>

// Numbers for all keys, buttons and axes. Binding files and screens use their names.
namespace Tavrel::InputCode
{
constexpr int Escape = 1;
constexpr int Return = 29;
constexpr int Space = 58;
constexpr int Up = 95;
constexpr int Left = 97;
constexpr int Right = 98;
constexpr int Down = 100;

constexpr int MouseButton1 = 126;
constexpr int MouseAxisX = 134;
constexpr int MouseAxisY = 135;
constexpr int Touch1 = 137; // 16 of each
constexpr int TouchAxisX1 = 153;
constexpr int TouchAxisY1 = 169;

constexpr int PadUp = 219;
constexpr int PadDown = 220;
constexpr int PadLeft = 221;
constexpr int PadRight = 222;
constexpr int PadA = 223;
constexpr int PadPause = 229;
constexpr int PadStart = 230;
constexpr int PadSelect = 231;
constexpr int PadLeftStickX = 234; // sticks range from -1 to 1; right and down are positive
constexpr int PadLeftStickY = 235;
constexpr int PadRightStickX = 236;
constexpr int PadRightStickY = 237;
constexpr int PadLeftTrigger = 238;
constexpr int PadRightTrigger = 239;

constexpr int Pointer = 240;

constexpr int Count = 241;

int Find(std::string_view name); // not case-sensitive; 0 if unknown
int Of(App::Key key);            // 0 for keys without a code
}
