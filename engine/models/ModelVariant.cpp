/*
 * Packs the look of a draw into a 32-bit key and unpacks the key into the list of shader defines.
 * Both directions walk one table, in which a row's index is its bit, so looks that need the same
 * defines get the same key. The look itself isn't needed to get the defines back.
 */
#include "engine/models/ModelVariant.h"

#include <algorithm>
#include <iterator>

namespace Tavrel
{
namespace
{
constexpr unsigned InColour = 1 << int(ModelPass::Colour);
constexpr unsigned InDepth = 1 << int(ModelPass::Depth);
constexpr unsigned InWireframe = 1 << int(ModelPass::Wireframe);
constexpr unsigned InAll = InColour | InDepth | InWireframe;
// A specular level of 0.005 therefore gives the same key as 0, and so does the same change in
// self-illumination.
constexpr float MinLevel = 0.01f;

bool HasTexture(const ModelLook& look, MeshMaterial::TextureSlot slot)
{
    // A texture's name alone isn't enough: a key made before the texture is set lacks the bit.
    return bool(look.material.textures[slot].texture);
}

bool IsShiny(const ModelLook& look) { return look.material.specularLevel > MinLevel; }

// The count must match exactly, so at most one of the BONEWEIGHTS rows applies. A skinned look
// with no weights matches none of them.
template <int Count>
bool HasWeights(const ModelLook& look)
{
    return look.isSkinned && look.boneWeights == Count;
}

// Five lights count as three and select "OMNILIGHT_COUNT 3"; zero lights match none of the rows.
template <int Count>
bool HasOmniLights(const ModelLook& look)
{
    return std::min(look.omniLights, ModelLook::MaxOmniLights) == Count;
}

// Each row has a bit in the variant's key.
struct Row
{
    const char* define;
    unsigned passes;
    bool (*applies)(const ModelLook& look);
};
// Moving or inserting a row changes the bits, so keys are only comparable within one state of this
// table.
constexpr Row Rows[] = {
    {"USE_STATIC", InAll, [](const ModelLook& look) { return !look.isSkinned; }},
    {"MAX_BONES_TOTAL 60", InAll, [](const ModelLook& look) { return look.isSkinned; }},
    {"USE_SKINNING", InAll, [](const ModelLook& look) { return look.isSkinned && look.boneWeights > 0; }},
    {"BONEWEIGHTS_USED_1", InAll, HasWeights<1>},
    {"BONEWEIGHTS_USED_2", InAll, HasWeights<2>},
    {"BONEWEIGHTS_USED_3", InAll, HasWeights<3>},
    {"BONEWEIGHTS_USED_4", InAll, HasWeights<4>},
    {"USE_WIREFRAME", InWireframe, [](const ModelLook&) { return true; }},
    {"USE_DEPTH_RENDERING", InDepth, [](const ModelLook&) { return true; }},
    {"USE_ALPHA_TEST", InColour | InDepth, [](const ModelLook& look) { return look.material.hasAlphaTest; }},
    {"USE_DIFFUSE_TEXTURE", InColour | InDepth,
     [](const ModelLook& look) { return HasTexture(look, MeshMaterial::Diffuse); }},
    {"USE_IMAGE_BASED_LIGHTING", InColour,
     [](const ModelLook& look) { return look.material.selfIllumination < MinLevel; }},
    {"USE_SPECULAR", InColour, IsShiny},
    {"USE_SPECULAR_SKIPPING", InColour,
     [](const ModelLook& look)
     { return IsShiny(look) && look.material.specularMethod == "imagebasedperpixel_faceted"; }},
    {"USE_SPECULAR_MATH", InColour,
     [](const ModelLook& look) { return IsShiny(look) && look.material.specularMethod == "mathbasedperpixel"; }},
    {"USE_UV_ANIMATION", InColour,
     [](const ModelLook& look) { return look.material.scrollU != 0 || look.material.scrollV != 0; }},
    {"USE_RIM_SHADING", InColour, [](const ModelLook& look) { return look.material.rimScale != 0; }},
    {"USE_TOON_SHADING", InColour, [](const ModelLook& look) { return HasTexture(look, MeshMaterial::Toon); }},
    {"USE_TERRAIN_BLENDING", InColour,
     [](const ModelLook& look) { return HasTexture(look, MeshMaterial::SecondDiffuse); }},
    {"USE_GLOSS_MAP", InColour, [](const ModelLook& look) { return HasTexture(look, MeshMaterial::GlossMap); }},
    {"USE_LIGHT_MAP", InColour, [](const ModelLook& look) { return look.hasLightmap; }},
    {"USE_PP_LIGHTING", InColour, [](const ModelLook& look) { return look.omniLights >= 1; }},
    {"OMNILIGHT_COUNT 1", InColour, HasOmniLights<1>},
    {"OMNILIGHT_COUNT 2", InColour, HasOmniLights<2>},
    {"OMNILIGHT_COUNT 3", InColour, HasOmniLights<3>},
};
// The key has 32 bits, and a longer table would shift past its end.
static_assert(std::size(Rows) <= 32);
}

ModelVariantKey GetVariantKey(const ModelLook& look)
{
    ModelVariantKey key = 0;
    // The pass is tested before the look. For example, an unskinned depth draw with an alpha test
    // and no diffuse texture sets bits 0, 8 and 9, which makes the key 769.
    for (size_t i = 0; i < std::size(Rows); ++i)
        if ((Rows[i].passes & (1u << int(look.pass))) && Rows[i].applies(look))
            key |= ModelVariantKey(1) << i;
    return key;
}

ShaderDefines GetVariantDefines(ModelVariantKey key)
{
    ShaderDefines defines;
    for (size_t i = 0; i < std::size(Rows); ++i)
        if (key & (ModelVariantKey(1) << i))
            defines.push_back(Rows[i].define);
    std::sort(defines.begin(), defines.end());
    return defines;
}
}
