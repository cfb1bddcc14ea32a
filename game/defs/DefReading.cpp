#include "game/defs/DefReading.h"

#include "engine/core/Format.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
Guid DefReading::ReadGuid(json_t* text, const DefKind&)
{
    return Guid::FromString({json_string_value(text), json_string_length(text)});
}

Guid DefReading::MakeGuid(json_t*, const DefKind&) { return Guid::Generate(); }

void DefReading::AddFault(std::string_view key, std::string_view fault)
{
    faults.push_back(Place(file, record, part, key) + fault);
}

void DefReading::AddUnreadFaults()
{
    for (const Promise& promise : promises)
    {
        if (promise.wanted->isRead)
            continue;
        const AsciiString guid = promise.wanted->GetGuid().ToString();
        const std::string_view name = promise.wanted->GetId().IsEmpty() ? guid : promise.wanted->GetId();
        faults.push_back(Place(promise.file, promise.record, promise.part, promise.key) +
                         Format("\"{0}\" names nothing", name));
    }
    promises.clear();
}

AsciiString DefReading::Place(const AsciiString& file, const DefRecord* record, const DefRecord* part,
                              std::string_view key)
{
    AsciiString place = file;
    for (const DefRecord* each : {record, part == record ? nullptr : part})
        if (each)
            FormatPlaceholders(place, ", \"{0}\"",
                               each->GetId().IsEmpty() ? each->GetGuid().ToString() : each->GetId());
    if (!key.empty())
        FormatPlaceholders(place, ", {0}", key);
    return place += ": ";
}

DefListBase* DefReading::FindList(const DefKind& kind) const
{
    for (size_t i = localLists.size(); i-- > 0;)
        if (&localLists[i]->GetKind() == &kind)
            return localLists[i];
    return kind.records;
}

DefScope::DefScope(DefReading* reading, std::initializer_list<DefListBase*> lists)
    : reading(reading), outerCount(reading ? reading->localLists.size() : 0)
{
    if (reading)
        reading->localLists.insert(reading->localLists.end(), lists);
}

DefScope::~DefScope()
{
    if (reading)
        reading->localLists.resize(outerCount);
}
}
