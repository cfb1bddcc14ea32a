/*
 * Fills a material from a stream of keys and values. ReadModifiers takes the value's type from the
 * key's prefix, reads the value, and then looks the key up in the table for that type, which leads
 * to a member or a texture slot. The value is read before the lookup, so a key that its table
 * lacks still leaves the reader at the next key. Texture names and textures share a slot:
 * AddTextureNames lists what to load, and SetTexture later puts a texture wherever its name
 * matches.
 */
#include "engine/models/MeshMaterial.h"

#include "engine/models/MeshText.h"

#include <algorithm>
#include <iterator>

namespace Tavrel
{
namespace
{
template <typename T>
struct Modifier
{
    const char* key;
    T target; // a member or a texture slot
};

constexpr Modifier<Vector3 MeshMaterial::*> Colours[] = {
    {"rgb_diffuseColourMod", &MeshMaterial::diffuseColour},
    {"rgb_rimColourMod", &MeshMaterial::rimColour},
    {"rgb_specularColourMod", &MeshMaterial::specularColour},
};
constexpr Modifier<float MeshMaterial::*> Numbers[] = {
    {"f_specularLevelMod", &MeshMaterial::specularLevel}, {"f_specularPowMod", &MeshMaterial::specularPower},
    {"f_alphaLevelMod", &MeshMaterial::opacity},          {"f_U_uvScrollMod", &MeshMaterial::scrollU},
    {"f_V_uvScrollMod", &MeshMaterial::scrollV},          {"f_rimPowerMod", &MeshMaterial::rimPower},
    {"f_rimScaleMod", &MeshMaterial::rimScale},
};
constexpr Modifier<bool MeshMaterial::*> Flags[] = {
    {"b_twoSidedMod", &MeshMaterial::isTwoSided},
    {"b_textureAlphaMod", &MeshMaterial::hasTextureAlpha},
    {"b_alphaTestMod", &MeshMaterial::hasAlphaTest},
};
constexpr Modifier<AsciiString MeshMaterial::*> Texts[] = {
    {"s_Matname", &MeshMaterial::name},
    {"s_diffuseMethodMod", &MeshMaterial::diffuseMethod},
    {"s_specularMethodMod", &MeshMaterial::specularMethod},
};
constexpr Modifier<MeshMaterial::TextureSlot> Textures[] = {
    {"s_DiffuseTex", MeshMaterial::Diffuse},     {"s_SecondDiffuseTex", MeshMaterial::SecondDiffuse},
    {"s_ToonTex", MeshMaterial::Toon},           {"s_GlossMapTex", MeshMaterial::GlossMap},
    {"s_NormalMapTex", MeshMaterial::NormalMap},
};

// The result points into the constant table, so it stays valid; null means that the key isn't
// there.
template <typename T, size_t Count>
const T* Find(const Modifier<T> (&modifiers)[Count], const AsciiString& key)
{
    const auto found = std::find_if(std::begin(modifiers), std::end(modifiers),
                                    [&](const Modifier<T>& modifier) { return key == modifier.key; });
    return found == std::end(modifiers) ? nullptr : &found->target;
}

void ReadText(MeshMaterial& material, const AsciiString& key, const AsciiString& text)
{
    // The test for "fullbright" has to come before the lookup in Texts, which has the same key.
    // That value sets selfIllumination to 1 and leaves diffuseMethod as it was.
    if (const auto* slot = Find(Textures, key))
        material.SetTextureName(*slot, text);
    else if (key == "s_diffuseMethodMod" && text == "fullbright")
        material.selfIllumination = 1;
    else if (const auto* member = Find(Texts, key))
        material.*(*member) = text;
}

void ReadNumber(MeshMaterial& material, const AsciiString& key, float value)
{
    // The horizontal scroll changes its sign: 0.25 in the file is stored as -0.25, while scrollV
    // keeps its sign.
    if (const auto* member = Find(Numbers, key))
        material.*(*member) = *member == &MeshMaterial::scrollU ? -value : value;
    // This key is also in Numbers, so 0.5 sets both opacity and isTranslucent, and a later 1
    // clears isTranslucent again.
    if (key == "f_alphaLevelMod")
        material.isTranslucent = value < 1;
}
}

void MeshMaterial::SetTextureName(TextureSlot slot, const AsciiString& textureName)
{
    textures[slot].name = textureName == "none" ? AsciiString() : textureName;
}

void MeshMaterial::AddTextureNames(std::vector<AsciiString>& names) const
{
    // A name used by two slots is added twice.
    for (const TextureUse& use : textures)
        if (!use.name.IsEmpty())
            names.push_back(use.name);
}

void MeshMaterial::SetTexture(const AsciiString& textureName, const SmartPtr<Texture2D>& texture)
{
    for (TextureUse& use : textures)
        if (use.name == textureName)
            use.texture = texture;
}

// The key's prefix says what type the value has, so unknown keys can be skipped.
void MeshMaterial::ReadModifiers(BinaryReader& reader)
{
    // The block starts with a number that isn't used; reading it moves on to the first key.
    reader.ReadFloat();
    while (reader.GetLeft() > 0 && !reader.HasFailed())
    {
        const AsciiString key = ReadMeshText(reader);
        if (key == "MatEnd")
            return;
        if (key.StartsWithNoCase("rgb_"))
        {
            const Vector3 colour = ReadMeshColour(reader);
            if (const auto* member = Find(Colours, key))
                this->*(*member) = colour;
        }
        else if (key.StartsWithNoCase("f_"))
            ReadNumber(*this, key, reader.ReadFloat());
        else if (key.StartsWithNoCase("b_"))
        {
            // Flags are stored as floats: 1 gives true, 0 and negative numbers give false.
            const bool value = reader.ReadFloat() > 0;
            if (const auto* member = Find(Flags, key))
                this->*(*member) = value;
        }
        else if (key.StartsWithNoCase("s_"))
            ReadText(*this, key, ReadMeshText(reader));
    }
}
}
