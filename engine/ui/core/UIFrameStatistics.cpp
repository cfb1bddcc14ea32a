#include "engine/ui/core/UIFrameStatistics.h"

#include <utility>

namespace Tavrel
{
UIFrameStatistics UIFrameStatistics::current;
UIFrameStatistics UIFrameStatistics::last;

void UIFrameStatistics::BeginFrame() { last = std::exchange(current, {}); }

Json::Value UIFrameStatistics::ToJson() const
{
    Json::Value values;
    values["highestLayer"] = highestLayer;
    values["updatedComponents"] = updatedComponents;
    values["renderedComponents"] = renderedComponents;
    values["draws"] = draws;
    values["mergedLayers"] = mergedLayers;
    values["batches"] = batches;
    values["vertices"] = vertices;
    return values;
}
}
