#pragma once

#include "engine/core/AsciiString.h"

#include <vector>

namespace Tavrel
{
// A mistake in the content, for the person who edits it.
struct ContentFault
{
    AsciiString file;
    AsciiString text;     // the place in the file and what is wrong there
    bool isGrave = false; // a record or a whole file is lost because of it
};
using ContentFaults = std::vector<ContentFault>;

// Whoever has put other content over the bundle's own takes it away when it has grave faults. True when there was some.
void SetContentFallback(bool (*takeAway)());

// Logs each fault. The game goes on with what it could read. True: there is other content now, and all of it has to be
// read again.
bool HasToReadAgain(const ContentFaults& faults);
}
