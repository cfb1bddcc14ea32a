/*
 * Reads the header of a DDS file, works out the pixel format and returns the first picture with
 * its colours multiplied by alpha. The format comes either from channel masks or from a
 * four-character code for DXT compression. A header that is cut short is noticed in
 * ReadSinglePicture, which checks whether the reader has failed.
 */
#include "engine/render/decoders/FileImage.h"
#include "engine/render/decoders/ImageDecoders.h"

#include <bit>
#include <optional>

namespace Tavrel
{
namespace
{
constexpr uint32_t Magic = 0x20534444; // "DDS "
constexpr uint32_t HeaderSize = 124;
constexpr uint32_t HasFourCharacterCode = 4;
constexpr uint32_t Dxt1 = 0x31545844; // "DXT1"; the last character is 1 to 5

// From the masks of a little-endian word. Gaps between channels become padding.
std::optional<PixelFormat> MakeMaskedFormat(uint32_t bitCount,
                                            const std::array<std::pair<ChannelId, uint32_t>, 4>& masks)
{
    if (bitCount != 8 && bitCount != 16 && bitCount != 24 && bitCount != 32)
        return std::nullopt;
    PixelFormat format = MakePixelFormat("", int(bitCount / 8));
    size_t count = 0;
    int top = int(bitCount);
    const auto add = [&](ChannelId id, int bits)
    {
        // Parts without bits are left out, and parts that no longer fit in the list are dropped.
        // The top goes down in either case, so the loop ends.
        if (bits && count < format.channels.size())
            format.channels[count++] = {uint8_t(bits), uint8_t(id)};
        top -= bits;
    };
    // Goes from the highest bit down. With 32 bits and masks for red, green and blue in the lowest
    // 24, it adds 8 bits of padding, then red, green and blue with 8 each.
    while (top > 0)
    {
        // The highest remaining channel
        const std::pair<ChannelId, uint32_t>* next = nullptr;
        for (const auto& mask : masks)
            if (mask.second && int(std::bit_width(mask.second)) <= top && (!next || mask.second > next->second))
                next = &mask;
        const int start = next ? int(std::bit_width(next->second)) : 0;
        add(ChannelId::X, top - start);
        if (next)
            add(next->first, std::popcount(next->second));
    }
    if (GetBitsPerPixel(format) != int(bitCount))
        return std::nullopt;
    return format;
}
}

// Reads only the first picture of the file, as textures have a single level.
std::unique_ptr<TextureImage> DecodeDds(std::span<const std::byte> file)
{
    BinaryReader reader(file);
    if (reader.ReadU32() != Magic || reader.ReadU32() != HeaderSize)
        return nullptr;
    reader.Skip(4); // which fields are set
    const uint32_t height = reader.ReadU32();
    const uint32_t width = reader.ReadU32();
    reader.Skip(4 * 3 + 4 * 11 + 4); // pitch, depth, levels, reserved words, the next part's size
    const uint32_t flags = reader.ReadU32();
    const uint32_t code = reader.ReadU32();
    const uint32_t bitCount = reader.ReadU32();
    const uint32_t red = reader.ReadU32();
    const uint32_t green = reader.ReadU32();
    const uint32_t blue = reader.ReadU32();
    const uint32_t alpha = reader.ReadU32();
    // Now 128 bytes are consumed, 4 for the magic number and 124 for the header, and the pixels
    // follow.
    reader.Skip(4 * 5); // capabilities

    // The last character of the code is in its highest byte, which the shift by 8 pushes out
    // before the rest is compared. 0x35545844 thus passes as DXT with variant 5.
    std::optional<PixelFormat> format;
    if (!(flags & HasFourCharacterCode))
        format = MakeMaskedFormat(
            bitCount, {{{ChannelId::R, red}, {ChannelId::G, green}, {ChannelId::B, blue}, {ChannelId::A, alpha}}});
    else if (const int variant = int(code >> 24) - '0'; (code ^ Dxt1) << 8 == 0 && variant >= 1 && variant <= 5)
        format = MakePixelFormat("B8G8R8A8", 1, CompressionKind::Dxt, variant);
    return format ? MultiplyColours(ReadSinglePicture(reader, *format, width, height)) : nullptr;
}
}
