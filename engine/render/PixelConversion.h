#pragma once

#include "engine/render/PixelFormat.h"

#include <span>

namespace Tavrel
{
// Where the channels of an uncompressed format are in a pixel that is read as one number, first byte on top.
class PixelLayout
{
public:
    struct Channel
    {
        ChannelId id = ChannelId::X;
        int bits = 0;
        int shift = 0;

        uint64_t Get(uint64_t pixel) const { return pixel >> shift & Mask(); }
        uint64_t Mask() const { return (uint64_t(1) << bits) - 1; }
    };

    explicit PixelLayout(const PixelFormat& format);

    bool IsValid() const { return size != 0; } // whole bytes, at most 8, and no channel above 32 bits
    size_t Size() const { return size; }
    const std::array<Channel, 4>& Channels() const { return channels; }

    uint64_t Load(const std::byte* pixel) const
    {
        uint64_t value = 0;
        for (size_t i = 0; i < size; ++i)
            value = value << 8 | uint64_t(pixel[i]);
        return value;
    }
    void Store(std::byte* pixel, uint64_t value) const
    {
        for (size_t i = size; i-- > 0; value >>= 8)
            pixel[i] = std::byte(value);
    }

private:
    std::array<Channel, 4> channels;
    size_t size = 0;
};

// Converts the stored byte order of pixels to the order of their bits, and back. Both may be the same memory.
void SwapEndianGroups(std::span<std::byte> target, std::span<const std::byte> source, const PixelFormat& format);

// Converts pixels, with both sides in bit order. Missing channels are filled in: opaque alpha, grey from colours,
// colours from grey. Stops when either side ends.
void ConvertChannels(std::span<std::byte> target, const PixelFormat& targetFormat, std::span<const std::byte> source,
                     const PixelFormat& sourceFormat);

// For files whose colours aren't multiplied yet. Pixels have four bytes, the last of which is alpha.
void MultiplyByAlpha(std::span<std::byte> pixels);
}
