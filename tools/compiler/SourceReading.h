#pragma once

#include "game/defs/DefReading.h"

#include <unordered_map>

namespace Tavrel::ContentCompiler
{
// Reads records as people write them, with ids instead of guids. The guid is made from the list's name and the id, so
// every build gives the same one and players keep what they own. Parts of a record are named within the record.
class SourceReading : public DefReading
{
public:
    Guid ReadGuid(json_t* text, const DefKind& kind) override;
    Guid MakeGuid(json_t* record, const DefKind& kind) override;
    AsciiString DescribeGuid(const Guid& guid) const override;

private:
    Guid GuidOf(const AsciiString& name, const DefKind& kind);

    std::unordered_map<Guid, AsciiString> names;
    int unnamedCount = 0;
};
}
