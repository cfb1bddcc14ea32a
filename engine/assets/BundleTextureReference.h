#pragma once

#include "engine/assets/BundleAssetReference.h"
#include "engine/assets/BundleTexture.h"

namespace Tavrel::Bundle
{
class BundleTextureReference final : public BundleAssetReference
{
public:
    Property<AsciiString> textureName{this, "TextureName"};
    Property<bool> mipMaps{this, "MipMaps", true};
    Property<bool> textureWrap{this, "TextureWrap", true};
    Property<bool> filter{this, "Filter", true};
    Property<AsciiString> upscaleMethod{this, "UpscaleMethod", "Scale"}; // or "Pad"
    // Half the size on low-resolution displays, like all pictures of screens
    Property<bool> mayDownScale{this, "MayDownScale", true};

    void SetTexture(const AsciiString& path, const TextureSettings& settings); // also sets its name
    TextureSettings GetSettings() const;

    SmartPtr<BundleAsset> AcquireAsset() const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

    // "ui/button (MIPS,SCALE,WRAP,FILTER)"
    static AsciiString GetDescriptionName(const AsciiString& path, const TextureSettings& settings);
};
}
