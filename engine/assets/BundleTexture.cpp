#include "engine/assets/BundleTexture.h"

#include "engine/assets/BundleTextureReference.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/Texture2D_iPhone.h"

namespace Tavrel::Bundle
{
SmartPtr<BundleAssetReference> BundleTexture::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleTextureReference>();
    reference->SetTexture(GetFileName(), settings);
    return reference;
}

SmartPtr<RefCountedBase> BundleTexture::Read() const
{
    const SmartPtr<Texture2D> texture = iPhone::Texture2D_iPhone::Create(
        MakeTextureSource(GetFileName(), true, settings.downScale), !settings.hasMipMaps, settings.rescaleMode, true);
    if (!texture || !texture->IsLoaded())
        return nullptr;
    const TextureWrap wrap = settings.wraps ? TextureWrap::Repeat : TextureWrap::Clamp;
    texture->SetWrap(wrap, wrap);
    if (!settings.isFiltered)
        texture->SetSampler(TextureFilter::Nearest, TextureFilter::Nearest);
    return texture;
}
}
