#pragma once

#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// A screen inside the laboratory. It shows layers of the interface that are render targets.
class LaboratoryScreen
{
public:
    LaboratoryScreen(); // as described in the game's properties

    void Draw(ModelRenderer& renderer);

private:
    std::vector<AsciiString> layers; // from back to front
    std::vector<MeshMaterial> materials;
    ModelGeometries geometries;
};
}
