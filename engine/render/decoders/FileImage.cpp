/*
 * Holds pictures as views of file data, one for each layer and mipmap level, and has the steps
 * that decoders share. ReadSinglePicture checks the dimensions against the data that is left and
 * makes an image of one level. MultiplyColours then turns it into RGBA8 with multiplied colours,
 * if its format has alpha and colours that aren't multiplied yet.
 */
#include "engine/render/decoders/FileImage.h"

#include "engine/render/PixelConversion.h"
#include "engine/render/TextureConverter.h"

namespace Tavrel
{
namespace
{
bool HasPlainColours(const PixelFormat& format)
{
    if (format.compression == CompressionKind::Dxt && format.variant != 3 && format.variant != 5)
        return false; // multiplied, or black where they are transparent
    return HasChannel(format, ChannelId::A) && (HasChannel(format, ChannelId::R) || HasChannel(format, ChannelId::L));
}
}

FileImage::FileImage(const TextureDescriptor& description) : images(size_t(description.layers) * description.mipmaps)
{
    descriptor = description;
}

std::span<const std::byte> FileImage::GetImage(int layer, int level) const
{
    if (layer < 0 || layer >= descriptor.layers || level < 0 || level >= descriptor.mipmaps)
        return {};
    // Levels of one layer are next to each other: with 4 levels, layer 2, level 1 is at index 9.
    return images[size_t(layer) * descriptor.mipmaps + size_t(level)];
}

// Unlike GetImage, this doesn't check its arguments; layer and level must be within the
// descriptor's counts.
void FileImage::SetImage(int layer, int level, std::span<const std::byte> pixels)
{
    images[size_t(layer) * descriptor.mipmaps + size_t(level)] = pixels;
}

uint64_t GetLevelSize(const TextureDescriptor& descriptor, int level)
{
    const uint64_t width = uint64_t(descriptor.LevelWidth(level));
    const uint64_t height = uint64_t(descriptor.LevelHeight(level));
    // Blocks cover 4 by 4 pixels and partial ones count in full: 5 by 5 pixels need 4 blocks,
    // which is 32 bytes for DXT variant 1 and 64 for the others.
    const uint64_t blocks = ((width + 3) / 4) * ((height + 3) / 4);
    switch (descriptor.pixelFormat.compression)
    {
    case CompressionKind::Raw: return descriptor.pixelFormat.BytesPerPixel() * width * height;
    case CompressionKind::Dxt: return blocks * (descriptor.pixelFormat.variant == 1 ? 8 : 16);
    case CompressionKind::Etc:
    case CompressionKind::Etc2Rgb: return blocks * 8;
    case CompressionKind::Etc1WithAlpha: return blocks * 8 + width * height;
    case CompressionKind::Etc2Rgba:
    case CompressionKind::Astc: return blocks * 16;
    default: return 0;
    }
}

std::unique_ptr<TextureImage> ReadSinglePicture(BinaryReader& reader, const PixelFormat& format, uint32_t width,
                                                uint32_t height)
{
    // The descriptor stores width and height in 16 bits, so larger values would be cut off.
    if (reader.HasFailed() || width == 0 || height == 0 || width > 0xFFFF || height > 0xFFFF)
        return nullptr;
    TextureDescriptor descriptor;
    descriptor.pixelFormat = format;
    descriptor.width = uint16_t(width);
    descriptor.height = uint16_t(height);
    descriptor.nominalWidth = width;
    descriptor.nominalHeight = height;
    const uint64_t size = GetLevelSize(descriptor, 0);
    // A size of 0 means a compression that GetLevelSize doesn't know.
    if (size == 0 || size > reader.GetLeft())
        return nullptr;
    auto image = std::make_unique<FileImage>(descriptor);
    // Doesn't copy the pixels, so the file's bytes must outlive the image.
    image->SetImage(0, 0, reader.ReadBytes(size_t(size)));
    return image;
}

std::unique_ptr<TextureImage> MultiplyColours(std::unique_ptr<TextureImage> image)
{
    if (!image || !HasPlainColours(image->descriptor.pixelFormat))
        return image;
    std::unique_ptr<AllocatedTextureImage> multiplied = ConvertTextureImage(*image, PixelFormatRgba8);
    // Pixels that are RGBA8 already need no conversion, but they have to be copied, because the
    // image only gives read access to them.
    if (image->descriptor.pixelFormat == PixelFormatRgba8)
    {
        multiplied = std::make_unique<AllocatedTextureImage>(image->descriptor);
        multiplied->Allocate();
        const std::span<const std::byte> plain = image->GetImage(0, 0);
        std::copy(plain.begin(), plain.end(), multiplied->GetPixels().begin());
    }
    // Without a converted copy the image is returned as it came, with its colours unmultiplied.
    if (!multiplied)
        return image;
    MultiplyByAlpha(multiplied->GetPixels());
    return multiplied;
}
}
