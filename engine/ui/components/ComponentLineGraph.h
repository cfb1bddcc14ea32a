#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// Draws a series of values as a thick line. The last value is at the right edge.
class ComponentLineGraph : public ComponentTriangleList
{
public:
    Property<float> graphRangeBottom{this, "GraphRangeBottom", 0}; // value at the lower edge
    Property<float> graphRangeTop{this, "GraphRangeTop", 1};
    Property<int32_t> graphRangePoints{this, "GraphRangePoints", 32}; // how many values fit into the width
    Property<Colour> graphColour{this, "GraphColour", ColourWhite};
    Property<float> graphThickness{this, "GraphThickness", 4};
    Property<AsciiString> dataPointsCsv{this, "DataPointsCSV"}; // separated by commas, semicolons or white space

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    void ReadValues();
    void WriteValues();

    std::vector<float> values;
    bool isWritingValues = false;
};
}
