#pragma once

#include "engine/core/AsciiString.h"

#include <json/value.h>

#include <vector>

namespace Tavrel::VelloUI
{
// A path to a value in a data source, in text "@(source).member.member[index]". A backslash takes the next character as
// it is.
struct DataSourcePath
{
    AsciiString source; // the name of the data source; carets for the entries that surround a component
    std::vector<AsciiString> members;

    DataSourcePath() = default;
    explicit DataSourcePath(std::string_view text); // empty if the text isn't a path
    AsciiString ToString() const;

    bool IsEmpty() const { return source.IsEmpty() && members.empty(); }
    const Json::Value& Resolve(const Json::Value& root) const; // the null value when it leads nowhere

    bool operator==(const DataSourcePath&) const = default;
};
}
