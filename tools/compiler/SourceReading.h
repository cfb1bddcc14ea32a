#pragma once

#include "game/defs/DefReading.h"
#include "tools/compiler/JsonPlaces.h"

#include <optional>

namespace Tavrel::ContentCompiler
{
// Reads records as people write them, with ids instead of guids. The guid is made from the list's name and the id, so
// every build gives the same one and players keep what they own. Parts of a record are named within the record.
class SourceReading : public DefReading
{
public:
    const JsonPlaces& BeginFile(std::string_view text, const json_t* file) { return places.emplace(text, file); }

    Guid ReadGuid(json_t* text, const DefKind& kind) override;
    Guid MakeGuid(json_t* record, const DefKind& kind) override;
    AsciiString DescribeGuid(const Guid& guid) const override;
    int FindLine(const json_t* object, std::string_view key) const override;

    struct Place
    {
        std::string file;
        int line = 0;
    };
    Place FindPlace(const DefRecord& record) const; // also after its file has been read

private:
    Guid GuidOf(const AsciiString& name, const DefKind& kind);

    std::optional<JsonPlaces> places; // of the present file
    std::unordered_map<Guid, AsciiString> names;
    std::unordered_map<Guid, Place> recordPlaces;
    int unnamedCount = 0;
};
}
