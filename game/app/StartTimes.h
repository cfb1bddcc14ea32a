#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Logs how long the start took until the menu appears, and each of its parts.
class StartTimes
{
public:
    void Finish(const char* part); // the part since the last call
    void Tell();                   // once
    bool IsTold() const { return isTold; }

private:
    uint64_t start = 0;
    uint64_t last = 0;
    AsciiString parts;
    bool isTold = false;
};
}
