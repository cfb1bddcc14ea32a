#pragma once

#include "engine/models/ModelRenderer.h"

namespace Tavrel
{
// A screen that stands in the laboratory and shows layers of the interface, which have to be drawn into textures.
class LaboratoryScreen
{
public:
    LaboratoryScreen(); // as the game's properties describe it

    void Draw(ModelRenderer& renderer);

private:
    std::vector<AsciiString> layers; // from back to front
    std::vector<MeshMaterial> materials;
    ModelGeometries geometries;
};
}
