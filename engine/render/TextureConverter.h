#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Converts the first level of every layer to another, uncompressed format. Null if the format is already the same or
// can't be converted: the source must be uncompressed, DXT or ETC.
std::unique_ptr<AllocatedTextureImage> ConvertTextureImage(const TextureImage& source, const PixelFormat& target);

// Converts another source's picture to a fixed format.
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
    std::unique_ptr<TextureImage> converted; // null while the source's own image is in use
};
}
