#pragma once

#include "engine/ui/components/ComponentTriangleList.h"

namespace Tavrel
{
// A picture with a shock wave running over it: a ring grows from its top left corner and pushes outwards what it
// passes, every five seconds.
class ComponentDistortionMesh : public ComponentTriangleList
{
public:
    Property<uint32_t> gridColumns{this, "gridColumns", 8}; // points across and down, 2 to 512
    Property<uint32_t> gridRows{this, "gridRows", 8};

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void BuildTriangles(std::vector<Vertex>& triangles) override;

private:
    Vertex Displace(Vertex vertex) const;

    float elapsed = 0; // since the ring began
    float radius = 0;
};
}
