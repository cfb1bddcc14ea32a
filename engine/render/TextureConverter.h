#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// The first level of every layer in another, uncompressed format. None when the format is the same already or can't be
// converted: the source must be uncompressed, DXT or ETC.
std::unique_ptr<AllocatedTextureImage> ConvertTextureImage(const TextureImage& source, const PixelFormat& target);

// Hands out another source's picture in a fixed format.
class TextureConverter final : public CachedTextureSource
{
public:
    TextureConverter(SmartPtr<TextureSource> source, const PixelFormat& target);
    ~TextureConverter() override;

    void SetTargetFormat(const PixelFormat& format);
    void SetSource(SmartPtr<TextureSource> newSource);

    AsciiString Describe() const override;

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    void Attach();
    void Detach();

    SmartPtr<TextureSource> source;
    PixelFormat targetFormat;
    std::unique_ptr<TextureImage> converted; // none while the source's own image is out
};
}
