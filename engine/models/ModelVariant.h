#pragma once

#include "engine/models/MeshMaterial.h"
#include "engine/render/MetalShaderProgram.h"

namespace Tavrel
{
enum class ModelPass : uint8_t
{
    Colour,
    Depth, // no colours
    Wireframe
};

// Everything about a draw that needs a different shader variant
struct ModelLook
{
    static constexpr int MaxOmniLights = 3;

    const MeshMaterial& material;
    ModelPass pass = ModelPass::Colour;
    bool isSkinned = false;
    int boneWeights = 0; // per vertex, at most
    int omniLights = 0;
    bool hasLightmap = false;
};

using ModelVariantKey = uint32_t;

ModelVariantKey GetVariantKey(const ModelLook& look);
ShaderDefines GetVariantDefines(ModelVariantKey key); // sorted
}
