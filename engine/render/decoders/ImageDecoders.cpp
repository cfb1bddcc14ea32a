/*
 * Turns PNG, JPEG and SVG bytes into pixel images, and tries the engine's decoders in a fixed
 * order until one returns an image. Raster files pass size and structure checks before stb_image
 * unpacks them, and the result is copied into an image that owns its pixels. SVG text is parsed
 * into a document, wrapped in a vector image and rasterised at its own size. Failure is reported
 * as null, so the caller can't tell a damaged file from one of another kind.
 */
#include "engine/render/decoders/ImageDecoders.h"

#include "engine/core/FileSystem.h"
#include "engine/render/PixelConversion.h"
#include "engine/render/VectorImage.h"
#include "engine/render/svg/SvgParser.h"

#include <cstring>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_JPEG
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STBI_NO_LINEAR
#define STBI_NO_HDR
#include <stb_image.h>

namespace Tavrel
{
namespace
{
constexpr int64_t MaxPixels = 4096 * 4096; // because a small file can claim any size

// Reads past the end give 0, so the scan below needs no bounds check for each field.
uint8_t ByteAt(std::span<const std::byte> bytes, size_t i) { return i < bytes.size() ? uint8_t(bytes[i]) : 0; }

bool IsJpeg(std::span<const std::byte> file) { return ByteAt(file, 0) == 0xFF; } // the decoder skips repeated ones

// The decoder would accept half a picture, and trusts that no code table has more than 256 codes.
bool IsSoundJpeg(std::span<const std::byte> file)
{
    constexpr uint8_t EndOfImage = 0xD9;
    constexpr uint8_t CodeTables = 0xC4;

    for (size_t at = 2; at + 1 < file.size();)
    {
        // Skips what has no length field: a byte after 0xFF below 0xC0, the markers 0xD0 to 0xD8,
        // and repeated 0xFF.
        const uint8_t marker = ByteAt(file, at + 1);
        if (ByteAt(file, at) != 0xFF || marker < 0xC0 || (marker >= 0xD0 && marker <= 0xD8) || marker == 0xFF)
        {
            ++at; // picture data
            continue;
        }
        if (marker == EndOfImage)
            return true;
        // The big-endian length counts its own two bytes but not the marker: a marker at 100 with
        // length 31 ends at 133.
        const size_t end = at + 2 + (ByteAt(file, at + 2) << 8 | ByteAt(file, at + 3));
        for (size_t table = at + 4; marker == CodeTables && table < end;)
        {
            // A table is one leading byte, 16 counts and then as many codes as the counts add up
            // to, hence the step of 17 + codes. One segment can hold several tables.
            size_t codes = 0;
            for (size_t i = 1; i <= 16; ++i)
                codes += ByteAt(file, table + i);
            if (codes > 256)
                return false;
            table += 17 + codes;
        }
        at = std::max(end, at + 2);
    }
    // Running out of bytes before the end marker means that the file was cut short.
    return false;
}
}

std::unique_ptr<TextureImage> DecodeImage(std::span<const std::byte> file)
{
    // The header alone gives the size, so a huge claim is refused before any pixels are allocated.
    // The size limit keeps the conversion to int exact, and the 64-bit product can't overflow.
    const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
    int width = 0;
    int height = 0;
    int channels = 0;
    if (file.empty() || file.size() > INT32_MAX || (IsJpeg(file) && !IsSoundJpeg(file)) ||
        !stbi_info_from_memory(bytes, int(file.size()), &width, &height, &channels) || width > 0xFFFF ||
        height > 0xFFFF || int64_t(width) * height > MaxPixels)
        return nullptr;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(bytes, int(file.size()), &width, &height, &channels, 4), stbi_image_free);
    if (!pixels)
        return nullptr;
    auto image = std::make_unique<AllocatedTextureImage>(PixelFormatRgba8, width, height);
    std::memcpy(image->GetPixels().data(), pixels.get(), image->GetPixels().size());
    // Four channels were requested, but `channels` still holds the file's own count; 2 and 4 are
    // the counts with alpha.
    if (channels == 2 || channels == 4)
        MultiplyByAlpha(image->GetPixels());
    return image;
}

std::unique_ptr<TextureImage> DecodeSvg(std::span<const std::byte> file)
{
    const std::string_view text = AsText(file);
    if (text.substr(0, 4096).find("<svg") == std::string_view::npos)
        return nullptr;
    std::unique_ptr<SvgDocument> document = ParseSvgText(text);
    if (!document)
        return nullptr;
    const SmartPtr<VectorImage> image(new VectorImage(std::move(document)));
    const Rectangle bounds = image->GetBounds();
    // Written as a negated condition so that NaN bounds are refused too. The sizes are cut to
    // whole pixels below: 24.7 becomes 24.
    if (!(bounds.Width() >= 1 && bounds.Height() >= 1 && bounds.Width() <= 0xFFFF && bounds.Height() <= 0xFFFF))
        return nullptr;
    return image->Rasterise({.width = uint32_t(bounds.Width()), .height = uint32_t(bounds.Height())});
}

std::unique_ptr<TextureImage> DecodePicture(std::span<const std::byte> file)
{
    for (const ImageDecoder decoder : {DecodeKtx, DecodeTex, DecodeDds, DecodeSvg, DecodeCompactTex, DecodeImage})
        if (std::unique_ptr<TextureImage> image = decoder(file))
            return image;
    return nullptr;
}
}
