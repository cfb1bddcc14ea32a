#pragma once

#include "engine/entity/DataSourcePath.h"

#include <map>
#include <memory>
#include <set>

namespace Tavrel::VelloUI
{
// The shape of JSON data: which types occur at a place, which members its objects have, and what the elements of its
// arrays look like, all of them taken together. Merging several values describes all of them.
class DataSourceSchema
{
public:
    using Members = std::map<AsciiString, DataSourceSchema>;

    DataSourceSchema() = default;
    explicit DataSourceSchema(const Json::Value& value) { Merge(value); }

    void Merge(const Json::Value& value);

    bool HasType(Json::ValueType type) const { return types.contains(type); }
    bool HasContent() const; // something else than objects is there
    const Members& GetMembers() const { return members; }
    bool HasElements() const { return elements != nullptr; }
    const DataSourceSchema* GetElements() const { return elements.get(); } // none where no array was

    // For editors: the paths to all members below this place, at any depth, that pass the test
    void AddMemberPaths(DataSourcePath place, bool (DataSourceSchema::*isWanted)() const,
                        std::vector<AsciiString>& paths) const;

private:
    std::set<Json::ValueType> types;
    Members members;
    std::shared_ptr<DataSourceSchema> elements;
};
}
