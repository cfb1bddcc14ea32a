/*
 * Turns texts into guids, finds the list that a reference points into, and builds fault messages
 * that say where the trouble is. The current position in the content (file, record, part, list and
 * key) is kept in the reading's fields; GetPlace takes a snapshot of it, which a fault uses at
 * once and a promise keeps until AddUnreadFaults.
 */
#include "game/defs/DefReading.h"

#include "engine/core/Format.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
Guid DefReading::ReadGuid(json_t* text, const DefKind&)
{
    return Guid::FromString({json_string_value(text), json_string_length(text)});
}

Guid DefReading::MakeGuid(json_t* record, const DefKind& kind)
{
    json_t* text = json_object_get(record, "guid");
    // A missing guid, or one that is not a string, has length 0 and gets a fresh guid.
    return json_string_length(text) ? ReadGuid(text, kind) : Guid::Generate();
}

DefReading::Place DefReading::GetPlace(std::string_view key) const
{
    return {
        file, FindLine(object, key), record, part, partKind, list ? Format("{0}, {1}", list, key) : AsciiString(key)};
}

void DefReading::AddFault(std::string_view key, std::string_view fault) { AddFault(GetPlace(key), fault); }

void DefReading::AddGraveFault(std::string_view key, std::string_view fault)
{
    AddFault(key, fault);
    faults.back().isGrave = true;
}

void DefReading::AddFault(const Place& place, std::string_view fault)
{
    const auto describe = [this](const DefRecord& each)
    { return each.GetId().IsEmpty() ? DescribeGuid(each.GetGuid()) : each.GetId(); };
    AsciiString text;
    if (place.record)
        FormatPlaceholders(text, "\"{0}\", ", describe(*place.record));
    // At the top level part equals record, so it isn't named twice; outside records both are null
    // and partKind stays untouched.
    if (place.part != place.record)
        FormatPlaceholders(text, "{0} \"{1}\", ", place.partKind->list, describe(*place.part));
    if (!place.key.IsEmpty())
        FormatPlaceholders(text, "{0}: ", place.key);
    faults.push_back({place.file, place.line, text += fault});
}

void DefReading::AddUnreadFaults()
{
    // Call this after all content is read: a record whose file comes later would still look
    // unread.
    for (const Promise& promise : promises)
        if (!promise.record->isRead)
            AddFault(promise.place, Format("\"{0}\" names nothing", DescribeGuid(promise.record->GetGuid())));
    promises.clear();
}

DefListBase* DefReading::FindList(const DefKind& kind) const
{
    // From the back, so the innermost scope wins over outer ones.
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
    // Cutting back to the old size requires scopes to end in reverse order of creation.
    if (reading)
        reading->localLists.resize(outerCount);
}
}
