/*
 * Replaces the ids in records by guids, in the JSON itself, so that the base class finds only
 * guids. ReadGuid handles references and MakeGuid the records; both use GuidOf, so a reference
 * matches its record whichever is read first. BeginFile must come before a file's records, or
 * their lines are 0. Names and places are kept across files for later messages.
 */
#include "tools/compiler/SourceReading.h"

#include "engine/core/Digest.h"
#include "engine/core/Format.h"
#include "game/defs/DefList.h"
#include "game/defs/JsonFiles.h"

namespace Tavrel::ContentCompiler
{
int SourceReading::FindLine(const json_t* object, std::string_view key) const
{
    return places ? places->FindLine(object, key) : 0;
}

SourceReading::Place SourceReading::FindPlace(const DefRecord& record) const
{
    const auto found = recordPlaces.find(record.GetGuid());
    return found == recordPlaces.end() ? Place() : found->second;
}

Guid SourceReading::ReadGuid(json_t* text, const DefKind& kind)
{
    const Guid guid = DefReading::ReadGuid(text, kind);
    if (guid.IsValid())
        return guid;
    const Guid named = GuidOf(json_string_value(text), kind);
    json_string_set(text, named.ToString().CString());
    return named;
}

Guid SourceReading::MakeGuid(json_t* record, const DefKind& kind)
{
    const char* id = json_string_value(json_object_get(record, "id"));
    // A missing guid has length 0 too, so it is treated like an empty one.
    if (json_string_length(json_object_get(record, "guid")) == 0)
    {
        if (!id && !GetRecord())
            AddFault(kind.list, "a record has no id");
        // Parts without an id are called "#1", "#2" and so on in reading order, so their guids
        // depend on that order.
        const Guid named = GuidOf(id ? AsciiString(id) : Format("#{0}", ++unnamedCount), kind);
        json_object_set_new(record, "guid", json_string(named.ToString().CString()));
    }
    // Must follow the replacement above, as the base class reads the guid from the record.
    const Guid guid = DefReading::MakeGuid(record, kind);
    recordPlaces[guid] = {GetFile().CString(), FindLine(record, "id")};
    return guid;
}

AsciiString SourceReading::DescribeGuid(const Guid& guid) const
{
    const auto name = names.find(guid);
    return name == names.end() ? guid.ToString() : name->second;
}

Guid SourceReading::GuidOf(const AsciiString& name, const DefKind& kind)
{
    const bool isPart = !kind.records && GetRecord();
    // "sword" in the list "items" becomes "/items/sword"; for a part, the record's guid stands
    // before the first slash.
    const AsciiString path = Format("{0}/{1}/{2}", isPart ? GetRecord()->GetGuid().ToString() : "", kind.list, name);
    const auto digest = Sha256Digest::Of(std::as_bytes(std::span(path.CString(), path.GetLength())));
    AsciiString digits;
    // The first 16 of the digest's 32 bytes give 32 digits; the byte 0xa7 gives "a7".
    for (size_t i = 0; i < 16; ++i)
        for (const int digit : {int(digest[i]) >> 4, int(digest[i]) & 15})
            digits.AppendChar("0123456789abcdef"[digit]);
    const Guid guid = Guid::FromString(digits);
    names.emplace(guid, name);
    return guid;
}
}
