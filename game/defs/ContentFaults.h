#pragma once

#include "engine/core/AsciiString.h"

#include <span>

namespace Tavrel
{
// Ends the program with status 1 when there are faults, after a line for each.
void StopForFaults(std::span<const AsciiString> faults);
}
