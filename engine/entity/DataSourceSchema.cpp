/*
 * Builds a tree that describes JSON values and lists the paths in it. Merge only adds to what is
 * known, and all elements of an array go into one schema: the rows {"a": 1} and {"b": 2} give
 * elements with the members a and b.
 */
#include "engine/entity/DataSourceSchema.h"

#include <algorithm>

namespace Tavrel::VelloUI
{
void DataSourceSchema::Merge(const Json::Value& value)
{
    types.insert(value.type());
    if (value.isObject())
        for (const std::string& name : value.getMemberNames())
            members[AsciiString(name)].Merge(value[name]);
    if (!value.isArray())
        return;
    // Other copies of this schema share its elements, so they must not be changed.
    elements = elements ? std::make_shared<DataSourceSchema>(*elements) : std::make_shared<DataSourceSchema>();
    for (const Json::Value& element : value)
        elements->Merge(element);
}

bool DataSourceSchema::HasContent() const
{
    // Arrays count as content, even empty ones.
    return std::any_of(types.begin(), types.end(),
                       [](Json::ValueType type) { return type != Json::nullValue && type != Json::objectValue; });
}

void DataSourceSchema::AddMemberPaths(DataSourcePath place, bool (DataSourceSchema::*isWanted)() const,
                                      std::vector<AsciiString>& paths) const
{
    for (const auto& [name, member] : members)
    {
        place.members.push_back(name);
        if ((member.*isWanted)())
            paths.push_back(place.ToString());
        // Members that fail the test are still searched. Array elements aren't, so no path leads
        // into an array.
        member.AddMemberPaths(place, isWanted, paths);
        place.members.pop_back();
    }
}
}
