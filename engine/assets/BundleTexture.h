#pragma once

#include "engine/assets/BundleAsset.h"
#include "engine/render/Texture2D.h"

namespace Tavrel::Bundle
{
struct TextureSettings
{
    bool hasMipMaps = true;
    bool wraps = true;
    bool isFiltered = true;
    RescaleMode rescaleMode = RescaleMode::Scale;
    int downScale = 1; // it is loaded at this part of its size

    bool operator==(const TextureSettings&) const = default;
};

class BundleTexture final : public BundleAsset
{
public:
    BundleTexture(const AsciiString& key, const TextureSettings& settings) : BundleAsset(key), settings(settings) {}

    bool Matches(const AsciiString& key, const TextureSettings& wanted) const
    {
        return settings == wanted && GetFileName() == key;
    }
    SmartPtr<Texture2D> GetTexture() const { return GetContent<Texture2D>(); } // none unless it is loaded

    SmartPtr<BundleAssetReference> MakeReference() const override;

private:
    SmartPtr<RefCountedBase> Read() const override;

    const TextureSettings settings;
};
}
