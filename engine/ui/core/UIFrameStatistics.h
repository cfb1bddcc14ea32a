#pragma once

#include <json/value.h>

namespace Tavrel
{
// What the interface did in a frame, for tests and for finding slow screens.
struct UIFrameStatistics
{
    int highestLayer = -1;      // highest layer that was drawn
    int updatedComponents = 0;  // components that were awake
    int renderedComponents = 0; // components whose drawing was rebuilt
    int draws = 0;
    int mergedLayers = 0; // layers whose batches were rebuilt
    int batches = 0;
    int vertices = 0;

    Json::Value ToJson() const; // for a screen that shows them

    static UIFrameStatistics current; // the interface counts here during the frame
    static UIFrameStatistics last;    // the previous frame
    static void BeginFrame();
};
}
