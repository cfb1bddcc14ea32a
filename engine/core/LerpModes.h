#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel::LerpModes
{
// The interpolation curves: a number and a name each. Files hold both.
inline constexpr int Invalid = -1;
inline constexpr int Linear = 0;

float Apply(int mode, float t);        // t itself for a mode that there isn't
int FromName(const AsciiString& name); // Invalid when there is none; case counts
const AsciiString& ToName(int mode);
std::vector<AsciiString> AllNames(); // "Linear" to the last, in the order of their numbers
}
