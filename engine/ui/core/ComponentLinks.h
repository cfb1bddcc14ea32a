#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// A component's connections to data sources.
struct Component::DataLinks
{
    struct Watched
    {
        SmartPtr<VelloUI::DataSourceProvider> provider;
        int32_t version;
    };

    std::map<AsciiString, VelloUI::DataSourcePath> bindings; // by property name
    std::vector<Watched> watched;                            // the sources that the bindings were read from
    uint32_t generation = 0;                                 // the component's change generation at that time
};
}
