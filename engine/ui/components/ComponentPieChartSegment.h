#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// A slice of the ellipse that fills the component's rectangle, with soft edges. Angles are in degrees, clockwise from
// the right.
class ComponentPieChartSegment : public ComponentTriangleList
{
public:
    Property<float> pieChartAngleStart{this, "pieChartAngleStart", 0};
    Property<float> pieChartAngleEnd{this, "pieChartAngleEnd", 270}; // may be less than the start angle

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void OnOutlineChanged() override;
    void BuildTriangles(std::vector<Vertex>& triangles) override;
};
}
