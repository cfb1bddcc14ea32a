#pragma once

#include "engine/entity/UIPropertyType.h"

namespace Tavrel
{
// Values as text: in screen files, definitions, styles and scripts. Reading never fails; a text that is no value of the
// type gives a fixed one, mostly zero. Numbers look the same in every locale.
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

// Whether the whole text is a value of this type, for tools that refuse what reading forgives.
bool IsPropertyValue(UIPropertyType type, std::string_view text);

bool StringToBool(std::string_view text);     // false for zero, "false", "no", their beginnings, and nothing
int32_t StringToInt(std::string_view text);   // decimal or 0x hexadecimal, else 0
Colour StringToColour(std::string_view text); // "255,0,0", "0xFF0000", "0xAARRGGBB" or a name; else white
AsciiString ColourToString(Colour colour);

// Exactly so many decimals, then without the zeros at the end.
AsciiString FormatFloat(float value, int decimals = 5);
}
