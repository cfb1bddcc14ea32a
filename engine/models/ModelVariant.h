#pragma once

#include "engine/models/MeshMaterial.h"
#include "engine/render/MetalShaderProgram.h"

namespace Tavrel
{
enum class ModelPass : uint8_t
{
    Colour,
    Depth, // without colours
    Wireframe
};

// What a draw looks like, as far as the shader needs another variant for it.
struct ModelLook
{
    static constexpr int MostOmniLights = 3;

    const MeshMaterial& material;
    ModelPass pass = ModelPass::Colour;
    bool isSkinned = false;
    int boneWeights = 0; // that a vertex has at most
    int omniLights = 0;
    bool hasLightmap = false;
};

using ModelVariantKey = uint32_t;

ModelVariantKey GetVariantKey(const ModelLook& look);
ShaderDefines GetVariantDefines(ModelVariantKey key); // sorted
}
