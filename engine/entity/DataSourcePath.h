#pragma once

#include "engine/core/AsciiString.h"

#include <json/value.h>

#include <vector>

namespace Tavrel::VelloUI
{
// A path to a value in a data source, written "@(source).member.member[index]". A backslash escapes the next character.
struct DataSourcePath
{
    AsciiString source; // name of the data source; carets mean the entries that the component is in
    std::vector<AsciiString> members;

    DataSourcePath() = default;
    explicit DataSourcePath(std::string_view text); // empty if the text isn't a valid path
    AsciiString ToString() const;

    bool IsEmpty() const { return source.IsEmpty() && members.empty(); }
    const Json::Value& Resolve(const Json::Value& root) const; // a null value if nothing is there

    bool operator==(const DataSourcePath&) const = default;
};
}
