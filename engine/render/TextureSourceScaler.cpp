/*
 * Passes on another source's picture or makes a resampled copy of it. CreateImage decides which
 * and records it in isPassedThrough; DestroyImage and the region events depend on that flag.
 * Changes of the wrapped source are forwarded to this source's own listeners.
 */
#include "engine/render/TextureSourceScaler.h"

#include "engine/render/Resampler.h"
#include "engine/render/TextureConverter.h"

namespace Tavrel
{
// The limit of 65535 keeps the later casts to uint16_t exact. A negative size becomes 0, which
// means no scaling.
TextureSourceScaler::TextureSourceScaler(SmartPtr<TextureSource> wrapped, int width, int height)
    : source(std::move(wrapped)), width(std::clamp(width, 0, 65535)), height(std::clamp(height, 0, 65535))
{
    source->changed.Add({static_cast<TextureSource*>(this), &TextureSource::NotifyChanged});
    source->regionChanged.Add({this, &TextureSourceScaler::OnRegionChanged});
}

TextureSourceScaler::~TextureSourceScaler()
{
    // The wrapped source can outlive this one, and would then call a destroyed object.
    source->changed.Remove({static_cast<TextureSource*>(this), &TextureSource::NotifyChanged});
    source->regionChanged.Remove({this, &TextureSourceScaler::OnRegionChanged});
}

TextureImage* TextureSourceScaler::CreateImage()
{
    AcquiredImage image(source);
    if (!image)
        return nullptr;
    const bool keepsSize = width == 0 || height == 0 || image->hasFixedSize ||
                           (width == image->descriptor.width && height == image->descriptor.height);
    isPassedThrough = keepsSize;
    // Detach keeps the wrapped source's use count up. DestroyImage lowers it again through
    // ReleaseImage.
    if (keepsSize)
        return image.Detach();

    // Blocks of compressed pixels can't be resampled, so they are unpacked first. This copy has to
    // live until the last level is done, because original may refer to it.
    std::unique_ptr<TextureImage> unpacked;
    if (image->descriptor.pixelFormat.IsCompressed())
        if (unpacked = ConvertTextureImage(*image.Get(), PixelFormatRgba8); !unpacked)
            return nullptr;
    const TextureImage& original = unpacked ? *unpacked : *image.Get();

    // The copied descriptor keeps the format, the layers and the number of mipmaps.
    auto result = std::make_unique<AllocatedTextureImage>(original.descriptor);
    result->descriptor.width = uint16_t(width);
    result->descriptor.height = uint16_t(height);
    result->descriptor.content = {};
    result->Allocate();
    for (int level = 0; level < result->descriptor.mipmaps; ++level)
    {
        const TextureDescriptor& from = original.descriptor;
        const TextureDescriptor& to = result->descriptor;
        // The layers of a level have equal sizes, so one resampler serves them all.
        Resampler resampler(to.pixelFormat, from.LevelWidth(level), from.LevelHeight(level), to.LevelWidth(level),
                            to.LevelHeight(level));
        for (int layer = 0; layer < to.layers; ++layer)
            if (!resampler.Resample(original.GetImage(layer, level), result->GetPixels(layer, level)))
                return nullptr;
    }
    return result.release();
}

void TextureSourceScaler::DestroyImage(TextureImage* image)
{
    if (isPassedThrough)
        source->ReleaseImage(image);
    else
        delete image;
}
}
