#pragma once

#include "engine/entity/DataSource.h"

#include <utility>
#include <vector>

// In the path of a data binding, "^" is the nearest component around it that provides data, "^^" the next one further
// up, and so on. These functions are for the components that provide some.
namespace Tavrel
{
using DataSources = std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>>;

// The sources that the provider's children see: one more "^" for those around it, and the provider itself as "^".
inline DataSources AddNearest(DataSources outer, VelloUI::DataSourceProvider* nearest)
{
    for (auto& [name, source] : outer)
        if (name.StartsWith("^"))
            name = "^" + name;
    outer.emplace_back("^", nearest);
    return outer;
}

// Turns a name that a child uses into the one that the provider itself would use.
inline AsciiString SkipNearest(const AsciiString& name) { return name.StartsWith("^^") ? name.Substring(1) : name; }
}
