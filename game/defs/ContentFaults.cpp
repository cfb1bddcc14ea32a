#include "game/defs/ContentFaults.h"

#include "engine/core/Log.h"

#include <cstdio>
#include <cstdlib>

namespace Tavrel
{
namespace
{
bool (*takeAwayFaultyContent)() = nullptr;
}

void SetContentFallback(bool (*takeAway)()) { takeAwayFaultyContent = takeAway; }

bool HasToReadAgain(const ContentFaults& faults)
{
    for (const ContentFault& fault : faults)
        Log("{0}: {1}", fault.file, fault.text);
    if (faults.empty())
        return false;
    if (takeAwayFaultyContent && takeAwayFaultyContent())
        return true;
    std::fflush(nullptr);
    std::_Exit(1); // nothing has started that would have to be ended
}
}
