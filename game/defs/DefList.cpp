/*
 * Owns the records of one kind, finds them by guid or id, and reads and writes them as a JSON
 * array. Reading updates records in place: ReadRecord looks up each guid, creates the record if it
 * is new, and notes its place in the file, by which Read then sorts the list. Records keep their
 * addresses meanwhile, so pointers to them stay valid until Clear or the destructor.
 */
#include "game/defs/DefList.h"

#include "engine/core/Format.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr size_t SearchedCount = 16; // longer lists get an index
constexpr int UnreadPlace = INT32_MAX;
}

DefListBase::~DefListBase()
{
    // Another list may have been published for this kind since; its entry must stay.
    if (kind.records == this)
        kind.records = nullptr;
}

void DefListBase::Publish() { kind.records = this; }

DefRecord* DefListBase::FindRecord(const Guid& guid) const
{
    // An empty index means that the list is still short enough to search one by one.
    if (!byGuid.empty())
    {
        const auto found = byGuid.find(guid);
        return found == byGuid.end() ? nullptr : found->second;
    }
    for (const auto& record : records)
        if (record->guid == guid)
            return record.get();
    return nullptr;
}

DefRecord* DefListBase::FindRecordById(std::string_view id) const
{
    for (const auto& record : records)
        if (record->id == id)
            return record.get();
    return nullptr;
}

// Creates at most one record for a guid. The 17th record builds the index for all records, and
// later ones are added singly. The index points to the records themselves, so growth or sorting of
// the vector doesn't disturb it.
DefRecord& DefListBase::FindOrCreate(const Guid& guid)
{
    if (DefRecord* known = FindRecord(guid))
        return *known;
    DefRecord& record = *records.emplace_back(Make());
    record.guid = guid;
    record.place = UnreadPlace;
    if (!byGuid.empty())
        byGuid.emplace(guid, &record);
    else if (records.size() > SearchedCount)
        for (const auto& each : records)
            byGuid.emplace(each->guid, each.get());
    return record;
}

int DefListBase::IndexOf(const DefRecord* record) const
{
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const auto& each) { return each.get() == record; });
    return found == records.end() ? -1 : int(found - records.begin());
}

void DefListBase::Clear()
{
    // The index holds plain pointers, which would dangle once the records are gone.
    byGuid.clear();
    records.clear();
}

void DefListBase::Bind(JsonSerializer& json, const char* key)
{
    if (json.IsReading())
        Read(json, key);
    else
        Write(json, key);
    folders.Bind(json, key, *this);
}

void DefListBase::Read(JsonSerializer& json, const char* key)
{
    DefReading alone; // for a record that is read on its own
    DefReading& reading = json.GetReading() ? *json.GetReading() : alone;
    const json_t* array = json.Find(key);
    // With the places reset, ReadRecord can recognise a guid that occurs twice in this array.
    for (const auto& record : records)
        record->place = UnreadPlace;
    for (size_t i = 0; i < json_array_size(array); ++i)
        ReadRecord(json_array_get(array, i), int(i), reading);
    // Records that the array doesn't mention are kept and move to the end in their previous order:
    // A, B, C read from an array of C, A become C, A, B.
    std::stable_sort(records.begin(), records.end(), [](const auto& a, const auto& b) { return a->place < b->place; });
}

void DefListBase::ReadRecord(json_t* item, int place, DefReading& reading)
{
    const DefReading::RecordScope scope(reading); // outlives the serialiser, which names the record of unread keys
    JsonSerializer json(item, JsonSerializer::Mode::Read, &reading);
    json.Unused({"_def_id"}); // the record's number where the file was written
    const json_t* text = json.Find("guid");
    const Guid guid = reading.MakeGuid(item, kind);
    // Without a valid guid the item is skipped, and the rest of the array is still read.
    if (!guid.IsValid())
        return reading.AddGraveFault(kind.list, Format("\"{0}\" isn't a guid", json_string_value(text)));

    DefRecord& record = FindOrCreate(guid);
    // A second item with the same guid is bound to the same record and moves it to the later
    // place; only strict reading reports it.
    const bool isTwice = record.place != UnreadPlace;
    record.place = place;
    record.isRead = true;
    json.Field("id", record.id);
    reading.Enter(record, kind);
    if (isTwice && reading.IsStrict())
        reading.AddFault("guid", "another record has the same");
    record.Bind(json);
}

void DefListBase::Write(JsonSerializer& json, const char* key) const
{
    json_t* array = json.Add(key, json_array());
    for (const auto& record : records)
    {
        json_t* item = json_object();
        // The array takes over the reference to the item, so nothing has to be released here, and
        // the item can still be filled afterwards.
        json_array_append_new(array, item);
        JsonSerializer inner(item, JsonSerializer::Mode::Write);
        // The guid and the id are handled by the list in both directions, so the Bind of a record
        // class leaves them out.
        inner.Field("guid", record->guid);
        inner.Field("id", record->id);
        record->Bind(inner);
    }
}
}
