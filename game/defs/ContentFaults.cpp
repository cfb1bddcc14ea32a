/*
 * Logs the faults of the content and tells whether it must be read again.
 */
#include "game/defs/ContentFaults.h"

#include "engine/core/Log.h"

namespace Tavrel
{
namespace
{
bool (*takeAwayFaultyContent)() = nullptr;
}

void SetContentFallback(bool (*takeAway)()) { takeAwayFaultyContent = takeAway; }

bool HasToReadAgain(const ContentFaults& faults)
{
    bool isGrave = false;
    for (const ContentFault& fault : faults)
    {
        Log("{0}: {1}", fault.file, fault.text);
        isGrave |= fault.isGrave;
    }
    // The fallback runs only after a grave fault and if one is set; its result decides whether to
    // read again.
    return isGrave && takeAwayFaultyContent && takeAwayFaultyContent();
}
}
