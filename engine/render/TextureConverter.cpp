/*
 * Converts the first level of each layer to another uncompressed format. Frequent pairs go through
 * a routine that works directly on the stored bytes. For others GetPlainPixels decodes or reorders
 * the pixels into bit order, ConvertChannels changes the channels, and a last swap gives the
 * result the byte order of the target format.
 */
#include "engine/render/TextureConverter.h"

#include "engine/render/BlockDecoders.h"
#include "engine/render/PixelConversion.h"

#include <cstring>

namespace Tavrel
{
namespace
{
using Bytes = std::span<const std::byte>;
using Routine = void (*)(std::span<std::byte> target, Bytes source);

// Stops at the last whole pixel that fits both sides, so spans of different length are allowed.
void AddOpaqueAlpha(std::span<std::byte> target, Bytes source)
{
    for (size_t from = 0, to = 0; from + 3 <= source.size() && to + 4 <= target.size(); from += 3, to += 4)
    {
        std::memcpy(&target[to], &source[from], 3);
        target[to + 3] = std::byte{255};
    }
}

void ExchangeRedAndBlue(std::span<std::byte> target, Bytes source)
{
    const size_t count = std::min(target.size(), source.size()) / 4;
    for (size_t i = 0; i < count; ++i)
    {
        uint32_t pixel;
        std::memcpy(&pixel, &source[i * 4], 4);
        // Bytes 0 and 2 change places and the others stay: 0xAABBCCDD becomes 0xAADDCCBB. Doing it
        // twice restores the pixel, so one routine serves both directions.
        pixel = (pixel & 0xFF00FF00) | (pixel >> 16 & 0xFF) | (pixel & 0xFF) << 16;
        std::memcpy(&target[i * 4], &pixel, 4);
    }
}

// Fast paths for frequent pairs
struct DirectConversion
{
    const PixelFormat& source;
    const PixelFormat& target;
    Routine routine;
};

// The format of painted drawings: the same bytes as PixelFormatBgra8, described without groups
constexpr PixelFormat PaintedBgra8 = MakePixelFormat("B8G8R8A8");

Routine FindDirectConversion(const PixelFormat& source, const PixelFormat& target)
{
    static const DirectConversion Table[] = {
        {PixelFormatRgb8, PixelFormatRgba8, AddOpaqueAlpha},
        {PixelFormatBgra8, PixelFormatRgba8, ExchangeRedAndBlue},
        {PixelFormatRgba8, PixelFormatBgra8, ExchangeRedAndBlue},
        {PaintedBgra8, PixelFormatRgba8, ExchangeRedAndBlue},
    };
    // Both formats must match exactly. Null sends the caller the general way, so a missing pair
    // costs speed but not the result.
    for (const DirectConversion& entry : Table)
        if (entry.source == source && entry.target == target)
            return entry.routine;
    return nullptr;
}

bool IsConvertible(const PixelFormat& format)
{
    switch (format.compression)
    {
    case CompressionKind::Raw:
    case CompressionKind::Dxt:
    case CompressionKind::Etc:
    // A known compression isn't enough; the channel layout must be usable as well.
    case CompressionKind::Etc1WithAlpha: return PixelLayout(format).IsValid();
    default: return false;
    }
}

// The pixels of a layer in bit order, decompressed if necessary
Bytes GetPlainPixels(const TextureDescriptor& descriptor, Bytes stored, std::vector<std::byte>& scratch)
{
    const PixelFormat& format = descriptor.pixelFormat;
    const int width = descriptor.LevelWidth(0);
    const int height = descriptor.LevelHeight(0);
    switch (format.compression)
    {
    case CompressionKind::Dxt: scratch = DecodeDxt(stored, width, height, format.variant); return scratch;
    case CompressionKind::Etc: scratch = DecodeEtc(stored, width, height); return scratch;
    case CompressionKind::Etc1WithAlpha: scratch = DecodeEtcWithAlpha(stored, width, height); return scratch;
    default: break;
    }
    // With a single group the bytes are already in bit order and need no copy.
    if (format.EndianGroupCount() == 1)
        return stored;
    scratch.resize(stored.size());
    SwapEndianGroups(scratch, stored, format);
    return scratch;
}
}

std::unique_ptr<AllocatedTextureImage> ConvertTextureImage(const TextureImage& source, const PixelFormat& target)
{
    const PixelFormat& format = source.descriptor.pixelFormat;
    // Everything that can't be converted is refused here, before any memory is allocated.
    if (format == target || !IsConvertible(format) || target.IsCompressed() || !PixelLayout(target).IsValid())
        return nullptr;

    auto result = std::make_unique<AllocatedTextureImage>(source.descriptor);
    result->descriptor.pixelFormat = target;
    // The copied descriptor may announce more levels, but only level 0 is filled, so the count
    // must be set before Allocate.
    result->descriptor.mipmaps = 1;
    result->Allocate();
    const Routine direct = FindDirectConversion(format, target);
    std::vector<std::byte> scratch;
    for (int layer = 0; layer < source.descriptor.layers; ++layer)
    {
        const Bytes stored = source.GetImage(layer, 0);
        const std::span<std::byte> pixels = result->GetPixels(layer);
        if (direct)
        {
            // These routines expect the bytes as stored, without decoding or swapping.
            direct(pixels, stored);
            continue;
        }
        ConvertChannels(pixels, target, GetPlainPixels(source.descriptor, stored, scratch), format);
        // ConvertChannels leaves the pixels in bit order; the swap works in place.
        SwapEndianGroups(pixels, pixels, target);
    }
    return result;
}
}
