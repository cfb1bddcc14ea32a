/*
 * Reads texture descriptors and manages images that keep all layers and levels in one block.
 * Allocate derives sizes and offsets from the descriptor, and GetPixels uses them to find a
 * picture, so a changed descriptor needs a new Allocate.
 */
#include "engine/render/TextureImage.h"

namespace Tavrel
{
IntRectangle TextureDescriptor::ContentRectangle() const
{
    const IntRectangle whole{0, 0, width, height};
    // A rectangle that was never set, or lies fully outside the image, counts as the whole image.
    if (content.bottom < 1 || content.left >= width || content.right <= 0 || content.top >= height)
        return whole;
    const int left = std::max(content.left, 0);
    const int top = std::max(content.top, 0);
    // In an image of 256x128, a content of 10, 10, 300, 50 becomes 10, 10, 256, 50.
    return {left, top, std::max(left, std::min(content.right, whole.right)),
            std::max(top, std::min(content.bottom, whole.bottom))};
}

TextureDescriptor ReadTextureDescriptor(BinaryReader& reader)
{
    TextureDescriptor descriptor;
    // The order of the reads is the file's layout. The content rectangle isn't part of it and
    // keeps its default.
    descriptor.pixelFormat = ReadPixelFormat(reader);
    descriptor.reserved = reader.ReadU32();
    descriptor.width = reader.ReadU16();
    descriptor.height = reader.ReadU16();
    descriptor.layers = reader.ReadU16();
    descriptor.mipmaps = reader.ReadU16();
    descriptor.nominalWidth = reader.ReadU32();
    descriptor.nominalHeight = reader.ReadU32();
    return descriptor;
}

AllocatedTextureImage::AllocatedTextureImage(const PixelFormat& format, int width, int height)
{
    descriptor.pixelFormat = format;
    descriptor.width = uint16_t(width);
    descriptor.height = uint16_t(height);
    descriptor.nominalWidth = uint32_t(width);
    descriptor.nominalHeight = uint32_t(height);
    Allocate();
}

void AllocatedTextureImage::Allocate()
{
    constexpr size_t Alignment = 16;

    sizes.clear();
    // The table goes by layer first, while the block below is filled level by level: with 3
    // levels, layer 1 of level 2 has entry 5.
    offsets.assign(size_t(descriptor.layers) * descriptor.mipmaps, 0);
    size_t end = 0;
    for (int level = 0; level < descriptor.mipmaps; ++level)
    {
        sizes.push_back(descriptor.pixelFormat.BytesPerPixel() * size_t(descriptor.LevelWidth(level)) *
                        size_t(descriptor.LevelHeight(level)));
        for (int layer = 0; layer < descriptor.layers; ++layer)
        {
            // Rounds up to the next multiple of 16, so an end of 20 gives a start of 32.
            const size_t start = (end + Alignment - 1) / Alignment * Alignment;
            offsets[size_t(layer) * descriptor.mipmaps + size_t(level)] = start;
            end = start + sizes.back();
        }
    }
    // Replaces the old pixels, and spans handed out before are no longer valid.
    block.assign(end, std::byte{});
}

std::span<const std::byte> AllocatedTextureImage::GetImage(int layer, int level) const
{
    // GetPixels changes nothing itself, so the cast only shares the lookup.
    return const_cast<AllocatedTextureImage*>(this)->GetPixels(layer, level);
}

std::span<std::byte> AllocatedTextureImage::GetPixels(int layer, int level)
{
    // Before Allocate there are no sizes, so every request gets an empty span.
    if (layer < 0 || layer >= descriptor.layers || level < 0 || size_t(level) >= sizes.size())
        return {};
    const size_t start = offsets[size_t(layer) * descriptor.mipmaps + size_t(level)];
    return std::span(block).subspan(start, sizes[size_t(level)]);
}
}
