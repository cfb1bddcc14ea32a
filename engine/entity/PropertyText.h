#pragma once

#include "engine/entity/UIPropertyType.h"

namespace Tavrel
{
// Converts values to text and back, for screen files, definitions, styles and scripts. Reading never fails: invalid
// text gives a default, usually zero. Numbers don't depend on the locale.
AsciiString PropertyValueToString(bool value); // "True", "False"
AsciiString PropertyValueToString(const AsciiString& value);
AsciiString PropertyValueToString(const Vector3& value); // "1,0,-2.5"
AsciiString PropertyValueToString(const Vector2& value);
AsciiString PropertyValueToString(float value);
AsciiString PropertyValueToString(const Rotation& value);
AsciiString PropertyValueToString(int32_t value);
AsciiString PropertyValueToString(Colour value); // red, green, blue, alpha
AsciiString PropertyValueToString(const Vector4& value);
AsciiString PropertyValueToString(uint32_t value);

template <typename T>
T PropertyValueFromString(std::string_view text);

// Whether the whole text is a valid value of this type, for tools that are stricter than the functions below.
bool IsPropertyValue(UIPropertyType type, std::string_view text);

bool StringToBool(std::string_view text);     // false for "", zero, "false", "no" and their beginnings
int32_t StringToInt(std::string_view text);   // decimal or 0x hexadecimal; otherwise 0
Colour StringToColour(std::string_view text); // "255,0,0", "0xFF0000", "0xAARRGGBB" or a name; otherwise white
AsciiString ColourToString(Colour colour);

// Rounds to this many decimals and removes the zeros at the end.
AsciiString FormatFloat(float value, int decimals = 5);
}
