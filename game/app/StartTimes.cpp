/*
 * Measures the parts of the start: Finish notes the time since the last call, and Report logs the
 * sum.
 */
#include "game/app/StartTimes.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"

namespace Tavrel
{
void StartTimes::Finish(const char* part)
{
    if (isReported)
        return; // a restart within the program
    const uint64_t now = Timing::GetMicroseconds();
    // The first call only sets the start and its part isn't listed. If the next comes 250000
    // microseconds later, it adds 250 ms.
    if (start == 0)
        start = last = now;
    else
        FormatPlaceholders(parts, ", {0} {1}", part, (now - last) / 1000);
    last = now;
}

void StartTimes::Report()
{
    Log("Started in {0} ms{1}", (last - start) / 1000, parts);
    isReported = true;
}
}
