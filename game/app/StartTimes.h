#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Logs how long the game takes from its start to the menu, in total and for each part.
class StartTimes
{
public:
    void Finish(const char* part); // ends a part, which began with the last call
    void Report();                 // logs the times once
    bool IsReported() const { return isReported; }

private:
    uint64_t start = 0;
    uint64_t last = 0;
    AsciiString parts;
    bool isReported = false;
};
}
