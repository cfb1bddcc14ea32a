#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Tells in one log line how long each part of the start took, up to the first frame of the menu.
class StartTimes
{
public:
    void Finish(const char* part); // what was done since the last one
    void Tell();                   // once
    bool IsTold() const { return isTold; }

private:
    uint64_t start = 0;
    uint64_t last = 0;
    AsciiString parts;
    bool isTold = false;
};
}
