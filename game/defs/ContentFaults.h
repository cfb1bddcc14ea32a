#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// What is wrong in the content, for the person who edits it.
struct ContentFault
{
    AsciiString file;
    AsciiString text;     // where in the file, and what is there
    bool isGrave = false; // a record or a whole file is missing for it
};
using ContentFaults = std::vector<ContentFault>;
}
