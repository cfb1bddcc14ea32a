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

// Whoever has put other content over the bundle's own takes it away when it is faulty. True when there was some.
void SetContentFallback(bool (*takeAway)());

// Ends the program with status 1 when there are faults, after a line for each. True: there is other content now, and all
// of it has to be read again.
bool HasToReadAgain(const ContentFaults& faults);
}
