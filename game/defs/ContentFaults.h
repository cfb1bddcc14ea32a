#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// A mistake in the content, for the person who edits it.
struct ContentFault
{
    AsciiString file;
    int line = 0;         // 0: unknown
    AsciiString text;     // the record, the key or the cell, and what is wrong there
    bool isGrave = false; // a record or a whole file is lost because of it
};
using ContentFaults = std::vector<ContentFault>;
}
