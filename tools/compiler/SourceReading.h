#pragma once

#include "game/defs/DefReading.h"

#include <unordered_map>

namespace Tavrel::ContentCompiler
{
// Reads records as people write them. They refer to others by their ids; the guid that such a name stands for is made
// of the list and the id, so that it is the same in every build, and players keep what they own. Parts of a record are
// named within it.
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
