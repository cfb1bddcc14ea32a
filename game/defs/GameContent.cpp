#include "game/defs/GameContent.h"

#include "engine/core/Log.h"

namespace Tavrel
{
GameContent::GameContent(const std::function<bool()>& replace)
{
    do
        files.emplace();
    while (!files->Load() && replace && replace());
    LogText(files->records.Describe());
}

bool GameContent::Files::Load()
{
    DefReading reading;
    records.Load(reading);
    ContentFaults faults = reading.GetFaults();
    tables.Load(faults);
    bool isWhole = true;
    for (const ContentFault& fault : faults)
    {
        Log("{0}: {1}", fault.file, fault.text);
        isWhole &= !fault.isGrave;
    }
    return isWhole;
}
}
