#include "game/defs/ContentFaults.h"

#include "engine/core/Log.h"

#include <cstdio>
#include <cstdlib>

namespace Tavrel
{
void StopForFaults(const ContentFaults& faults)
{
    for (const ContentFault& fault : faults)
        Log("{0}: {1}", fault.file, fault.text);
    if (faults.empty())
        return;
    std::fflush(nullptr);
    std::_Exit(1); // nothing has started that would have to be ended
}
}
