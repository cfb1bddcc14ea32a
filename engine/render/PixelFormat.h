#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/BinaryReader.h"

#include <array>

namespace Tavrel
{
enum class CompressionKind : uint8_t
{
    Raw,
    Dxt,
    Pvr,
    Etc,
    Palette,
    AtiTc,
    Etc1WithAlpha,
    Etc2Rgb,
    Etc2Rgba,
    Astc
};

enum class ChannelId : uint8_t
{
    X, // padding
    A,
    R,
    G,
    B,
    L // luminance
};

// Says how pixels are stored, by describing them: there is no list of formats, and any mix of channels and widths
// works. A pixel is a string of bits with the first channel in the highest ones. Its bytes may then be stored as groups
// in reverse order, as little-endian words are.
struct PixelFormat
{
    struct Channel
    {
        uint8_t bits = 0;       // 0: there is no such channel
        uint8_t identifier = 0; // a ChannelId; the highest bit marks a signed one

        ChannelId Id() const { return ChannelId(identifier & 0x7F); }
        bool IsSigned() const { return (identifier & 0x80) != 0; }
    };

    CompressionKind compression = CompressionKind::Raw;
    uint8_t variant = 0; // DXT 1 to 5, PVR bits per pixel, palette index bits
    uint8_t reserved = 0;
    uint8_t endian = 0; // see the groups below
    std::array<Channel, 4> channels{};

    int EndianGroupCount() const { return (endian >> 4) + 1; }
    int EndianGroupSize() const { return (endian >> 1 & 7) + 1; }
    bool EndianFlag() const { return (endian & 1) != 0; }

    bool IsCompressed() const { return compression != CompressionKind::Raw; }
    size_t BytesPerPixel() const;

    bool operator==(const PixelFormat& other) const;
};

constexpr uint8_t MakeEndianByte(int groupCount, int groupSize)
{
    return uint8_t((groupCount - 1) << 4 | (groupSize - 1) << 1);
}

// The formats that pictures of our own are made in; the name tells the order of the bytes in memory.
extern const PixelFormat PixelFormatRgba8;
extern const PixelFormat PixelFormatBgra8;
extern const PixelFormat PixelFormatRgb8;
extern const PixelFormat PixelFormatA8;
extern const PixelFormat PixelFormatRgb565;
extern const PixelFormat PixelFormatRgba4;

int ComparePixelFormats(const PixelFormat& a, const PixelFormat& b); // 0 when equal; the order of sorted tables
int GetBitsPerPixel(const PixelFormat& format);
bool HasChannel(const PixelFormat& format, ChannelId id);

// What it costs to keep the wanted channels in the candidate's; the smallest is the best stand-in.
uint32_t FormatDistance(const PixelFormat& wanted, const PixelFormat& candidate);

AsciiString DescribeChannels(const PixelFormat& format); // "A8B8G8R8"
PixelFormat ReadPixelFormat(BinaryReader& reader);
}
