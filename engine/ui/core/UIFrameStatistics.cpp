/*
 * Hands the finished frame's counts over to "last" and starts "current" anew, and turns a set of
 * counts into JSON.
 */
#include "engine/ui/core/UIFrameStatistics.h"

#include <utility>

namespace Tavrel
{
UIFrameStatistics UIFrameStatistics::current;
UIFrameStatistics UIFrameStatistics::last;

// Must run once per frame, before anything is counted. A second call would overwrite "last" with
// the fresh defaults, such as -1 for the highest layer.
void UIFrameStatistics::BeginFrame() { last = std::exchange(current, {}); }

Json::Value UIFrameStatistics::ToJson() const
{
    Json::Value values;
    values["highest layer"] = highestLayer;
    values["updated components"] = updatedComponents;
    values["rendered components"] = renderedComponents;
    values["draws"] = draws;
    values["merged layers"] = mergedLayers;
    values["batches"] = batches;
    values["vertices"] = vertices;
    return values;
}
}
