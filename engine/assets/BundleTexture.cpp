/*
 * Reads a texture and then hands it to the texture library to share. Read and TakeOver pass the
 * same file name and settings, so the texture is shared under what it was read with.
 */
#include "engine/assets/BundleTexture.h"

#include "engine/assets/BundleTextureReference.h"

namespace Tavrel::Bundle
{
SmartPtr<BundleAssetReference> BundleTexture::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleTextureReference>();
    reference->SetTexture(GetFileName(), settings);
    return reference;
}

SmartPtr<RefCountedBase> BundleTexture::Read() const { return TextureLibrary::ReadTexture(GetFileName(), settings); }

SmartPtr<RefCountedBase> BundleTexture::TakeOver(SmartPtr<RefCountedBase> read) const
{
    return GetTextureLibrary().Share(GetFileName(), settings, StaticCast<Texture2D>(read));
}
}
