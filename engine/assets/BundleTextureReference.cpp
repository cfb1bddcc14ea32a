/*
 * Translates between the settings of a texture and the properties of an entity. SetTexture spreads
 * a TextureSettings over the properties, and GetSettings builds one again, with which AcquireAsset
 * requests the texture.
 */
#include "engine/assets/BundleTextureReference.h"

#include "engine/assets/BundleManager.h"
#include "engine/core/Format.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleTextureReference, BundleAssetReference>
    registration("BundleTextureReference", {.kinds = {"BundleAsset"}, .childKinds = {""}});
}

void BundleTextureReference::SetTexture(const AsciiString& path, const TextureSettings& settings)
{
    mipMaps = settings.hasMipMaps;
    textureWrap = settings.wraps;
    filter = settings.isFiltered;
    upscaleMethod = settings.rescaleMode == RescaleMode::Pad ? "Pad" : "Scale";
    // Only whether to scale down is kept, not the factor: a downScale of 4 is stored as true, and
    // GetSettings then takes the factor that UITextures has at that time.
    mayDownScale = settings.downScale > 1;
    SetName(GetDescriptionName(path, settings));
    textureName = path;
}

// An upscaleMethod other than "Pad" counts as Scale, so an unknown word doesn't fail.
TextureSettings BundleTextureReference::GetSettings() const
{
    return {.hasMipMaps = mipMaps,
            .wraps = textureWrap,
            .isFiltered = filter,
            .rescaleMode = *upscaleMethod == "Pad" ? RescaleMode::Pad : RescaleMode::Scale,
            .downScale = mayDownScale ? UserInterfaceManager::GetInstance().GetTextures().GetDownScale() : 1};
}

void BundleTextureReference::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    BundleAssetReference::OnPropertyChanged(property);
    if (&property == &textureName)
        RenameFrom("BundleTexture", GetDisplayName(textureName));
}

// downScale isn't part of the text, so settings that differ only in it give the same name.
AsciiString BundleTextureReference::GetDescriptionName(const AsciiString& path, const TextureSettings& settings)
{
    return Format("{0} ({1},{2},{3},{4})", GetDisplayName(path), settings.hasMipMaps ? "MIPS" : "NOMIPS",
                  settings.rescaleMode == RescaleMode::Pad ? "PAD" : "SCALE", settings.wraps ? "WRAP" : "CLAMP",
                  settings.isFiltered ? "FILTER" : "NOFILTER");
}

SmartPtr<BundleAsset> BundleTextureReference::AcquireAsset() const
{
    return BundleManager::GetInstance().GetTexture(textureName, GetSettings());
}
}
