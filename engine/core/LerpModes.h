#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel::LerpModes
{
// The interpolation curves. Each has a number and a name; files use both.
inline constexpr int Invalid = -1;
inline constexpr int Linear = 0;

float Apply(int mode, float t);        // t itself for an unknown mode
int FromName(const AsciiString& name); // Invalid if it is unknown; case matters
const AsciiString& ToName(int mode);
std::vector<AsciiString> AllNames(); // from "Linear" on, in the order of their numbers
}
