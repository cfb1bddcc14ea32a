#include "game/defs/ContentFaults.h"

#include "engine/core/Log.h"

#include <cstdio>
#include <cstdlib>

namespace Tavrel
{
void StopForFaults(std::span<const AsciiString> faults)
{
    for (const AsciiString& fault : faults)
        LogText(fault);
    if (faults.empty())
        return;
    std::fflush(nullptr);
    std::_Exit(1); // nothing has started that would have to be ended
}
}
