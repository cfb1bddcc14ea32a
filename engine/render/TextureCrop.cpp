/*
 * Gives another source's picture a new width and height by copying rows from the top left corner.
 * CreateImage acquires the wrapped source's image and either hands it on unchanged or fills a new
 * one, and DestroyImage undoes whichever happened. Changes of the wrapped source are passed on to
 * this one's listeners.
 */
#include "engine/render/TextureCrop.h"

#include "engine/render/TextureConverter.h"

#include <bit>

namespace Tavrel
{
namespace
{
// The descriptor stores width and height in 16 bits.
constexpr int LargestSize = 65535;

// Copies what both have in common; the rest of the target stays zero.
void CopyRows(std::span<const std::byte> from, size_t fromRow, std::span<std::byte> to, size_t toRow)
{
    const size_t count = std::min(fromRow, toRow);
    // The test of count also ends the loop when both row sizes are 0 and the offsets would never
    // advance.
    for (size_t f = 0, t = 0; f + count <= from.size() && t + count <= to.size() && count; f += fromRow, t += toRow)
        std::copy_n(from.begin() + std::ptrdiff_t(f), count, to.begin() + std::ptrdiff_t(t));
}
}

TextureCrop::TextureCrop(SmartPtr<TextureSource> wrapped, Mode mode, int width, int height)
    : source(std::move(wrapped)), mode(mode), width(width), height(height)
{
    source->changed.Add({static_cast<TextureSource*>(this), &TextureSource::NotifyChanged});
    source->regionChanged.Add({this, &TextureCrop::OnRegionChanged});
}

TextureCrop::~TextureCrop()
{
    // The handlers hold a plain pointer to this object, so they must go before it does.
    source->changed.Remove({static_cast<TextureSource*>(this), &TextureSource::NotifyChanged});
    source->regionChanged.Remove({this, &TextureCrop::OnRegionChanged});
}

int TextureCrop::TargetSize(int size, int explicitSize) const
{
    switch (mode)
    {
    case Mode::Size: return std::clamp(explicitSize, 0, LargestSize);
    // 300 becomes 256, and 0 becomes 1.
    case Mode::PowerOfTwoBelow: return size ? int(std::bit_floor(unsigned(size))) : 1;
    case Mode::PowerOfTwoAbove: break;
    }
    // 300 becomes 512. 40000 would become 65536, which is beyond the limit, so it stays 40000.
    const int above = size ? int(std::bit_ceil(unsigned(size))) : 0;
    return above <= LargestSize ? above : size;
}

TextureImage* TextureCrop::CreateImage()
{
    TextureImage* image = source->AcquireImage();
    if (!image)
        return nullptr;
    const TextureDescriptor& from = image->descriptor;
    const int newWidth = TargetSize(from.width, width);
    const int newHeight = TargetSize(from.height, height);
    // DestroyImage needs this to know whether to release the image or delete it.
    isPassedThrough = newWidth == from.width && newHeight == from.height;
    if (isPassedThrough)
        return image;

    // Compressed blocks can't be split.
    const std::unique_ptr<TextureImage> unpacked =
        from.pixelFormat.IsCompressed() ? ConvertTextureImage(*image, PixelFormatRgba8) : nullptr;
    if (from.pixelFormat.IsCompressed() && !unpacked)
    {
        // Each way out that doesn't hand the image on must give it back to its source.
        source->ReleaseImage(image);
        return nullptr;
    }
    const TextureImage& original = unpacked ? *unpacked : *image;

    auto* result = new AllocatedTextureImage(original.descriptor);
    result->descriptor.width = uint16_t(newWidth);
    result->descriptor.height = uint16_t(newHeight);
    // A picture of 100x60 padded to 128x64 keeps 100x60 as its content. After a cut the rectangle
    // may reach past the edge; ContentRectangle limits it when asked.
    result->descriptor.content = original.descriptor.ContentRectangle();
    result->Allocate();
    const size_t pixel = result->descriptor.pixelFormat.BytesPerPixel();
    // An unpacked picture has just one level, and the result took its count from there.
    for (int level = 0; level < result->descriptor.mipmaps; ++level)
        for (int layer = 0; layer < result->descriptor.layers; ++layer)
            CopyRows(original.GetImage(layer, level), pixel * size_t(original.descriptor.LevelWidth(level)),
                     result->GetPixels(layer, level), pixel * size_t(result->descriptor.LevelWidth(level)));
    // Not earlier, since the rows may be read straight from this image.
    source->ReleaseImage(image);
    return result;
}

void TextureCrop::DestroyImage(TextureImage* image)
{
    if (isPassedThrough)
        source->ReleaseImage(image);
    else
        delete image;
}
}
