#pragma once

#include "engine/assets/BundleAsset.h"
#include "engine/render/TextureLibrary.h"

namespace Tavrel::Bundle
{
// Loads a texture before it is first drawn, and keeps it in memory.
class BundleTexture final : public BundleAsset
{
public:
    BundleTexture(const AsciiString& key, const TextureSettings& settings) : BundleAsset(key), settings(settings) {}

    bool Matches(const AsciiString& key, const TextureSettings& wanted) const
    {
        return settings == wanted && GetFileName() == key;
    }
    SmartPtr<Texture2D> GetTexture() const { return GetContent<Texture2D>(); } // null until it is loaded

    SmartPtr<BundleAssetReference> MakeReference() const override;

private:
    SmartPtr<RefCountedBase> Read() const override;
    SmartPtr<RefCountedBase> TakeOver(SmartPtr<RefCountedBase> read) const override;
    bool IsLarge() const override { return true; }

    const TextureSettings settings;
};
}
