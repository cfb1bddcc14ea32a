#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Vector.h"
#include "engine/render/Texture2D.h"

#include <array>
#include <vector>

namespace Tavrel
{
class BinaryReader;

// What a mesh looks like
struct MeshMaterial
{
    enum TextureSlot
    {
        Diffuse,
        SecondDiffuse,
        Toon,
        GlossMap,
        NormalMap,
        TextureSlotCount
    };
    struct TextureUse
    {
        AsciiString name; // empty: no texture
        SmartPtr<Texture2D> texture;

        bool operator==(const TextureUse&) const = default;
    };

    AsciiString name;
    std::array<TextureUse, TextureSlotCount> textures;
    Vector3 diffuseColour = Vector3::One;
    Vector3 ambientColour = Vector3::One;
    Vector3 specularColour = Vector3::One;
    Vector3 rimColour;
    float ambientLevel = 1;
    float specularLevel = 0;
    float specularPower = 22;
    float selfIllumination = 0;
    float reflectionLevel = 0;
    float opacity = 1;
    float rimScale = 0;
    float rimPower = 0;
    float scrollU = 0; // movement of the texture per second
    float scrollV = 0;
    AsciiString diffuseMethod;
    AsciiString specularMethod;
    bool isTwoSided = false;
    bool hasAlphaTest = false;
    bool hasTextureAlpha = false;
    bool hasVertexAlpha = false;
    bool isTranslucent = false;

    bool operator==(const MeshMaterial&) const = default;

    void SetTextureName(TextureSlot slot, const AsciiString& textureName); // "none" removes it
    void AddTextureNames(std::vector<AsciiString>& names) const;
    void SetTexture(const AsciiString& textureName, const SmartPtr<Texture2D>& texture); // in all slots with that name

    // Reads a block of names and values, which override earlier ones.
    void ReadModifiers(BinaryReader& reader);
};
}
