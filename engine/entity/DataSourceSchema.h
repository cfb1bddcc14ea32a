#pragma once

#include "engine/entity/DataSourcePath.h"

#include <map>
#include <memory>
#include <set>

namespace Tavrel::VelloUI
{
// The structure of JSON data: which types a value can have, the members of its objects, and the structure of its
// arrays' elements. Merging several values gives a schema that describes all of them.
class DataSourceSchema
{
public:
    using Members = std::map<AsciiString, DataSourceSchema>;

    DataSourceSchema() = default;
    explicit DataSourceSchema(const Json::Value& value) { Merge(value); }

    void Merge(const Json::Value& value);

    bool HasType(Json::ValueType type) const { return types.contains(type); }
    bool HasContent() const; // it can have a type other than object
    const Members& GetMembers() const { return members; }
    bool HasElements() const { return elements != nullptr; }
    const DataSourceSchema* GetElements() const { return elements.get(); } // null if it was never an array

    // For editors: adds the paths of all members below this place that pass the test
    void AddMemberPaths(DataSourcePath place, bool (DataSourceSchema::*isWanted)() const,
                        std::vector<AsciiString>& paths) const;

private:
    std::set<Json::ValueType> types;
    Members members;
    std::shared_ptr<DataSourceSchema> elements;
};
}
