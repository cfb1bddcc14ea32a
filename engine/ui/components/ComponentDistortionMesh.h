#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// A picture with a shock wave: every five seconds a ring grows from the top left corner and pushes the picture
// outwards.
class ComponentDistortionMesh : public ComponentTriangleList
{
public:
    Property<uint32_t> gridColumns{this, "gridColumns", 8}; // grid points across, 2 to 512
    Property<uint32_t> gridRows{this, "gridRows", 8};

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    Vertex Displace(Vertex vertex) const;

    float elapsed = 0; // seconds since the ring started
    float radius = 0;
};
}
