#pragma once

#include <json/value.h>

namespace Tavrel
{
// What the interface has done in a frame, for tests and for finding out what is slow.
struct UIFrameStatistics
{
    int highestLayer = -1;      // the number of the highest layer that was drawn
    int updatedComponents = 0;  // the others slept
    int renderedComponents = 0; // that were rendered again
    int draws = 0;
    int mergedLayers = 0; // whose components were sorted into batches again
    int batches = 0;
    int vertices = 0;

    Json::Value ToJson() const; // for a screen that shows them

    static UIFrameStatistics current; // the interface counts here
    static UIFrameStatistics last;    // of the frame before
    static void BeginFrame();
};
}
