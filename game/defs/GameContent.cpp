#include "game/defs/GameContent.h"

#include "engine/core/Log.h"

namespace Tavrel
{
GameContent::GameContent()
{
    DefReading reading;
    records.Load(reading);
    ContentFaults faults = reading.GetFaults();
    tables.Load(faults);
    for (const ContentFault& fault : faults)
    {
        Log("{0}: {1}", fault.file, fault.text);
        isWhole &= !fault.isGrave;
    }
    LogText(records.Describe());
}
}
