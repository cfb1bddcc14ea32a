#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// What is wrong in the content, for the person who edits it.
struct ContentFault
{
    AsciiString file;
    AsciiString text; // where in the file, and what is there
};
using ContentFaults = std::vector<ContentFault>;

// Ends the program with status 1 when there are faults, after a line for each.
void StopForFaults(const ContentFaults& faults);
}
