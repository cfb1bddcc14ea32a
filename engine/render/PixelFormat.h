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

// Describes how pixels are stored. There is no list of formats: any mix of channels and widths works. The first channel
// takes the highest bits of a pixel. Groups of its bytes can be stored in reverse order, as in little-endian words.
struct PixelFormat
{
    struct Channel
    {
        uint8_t bits = 0;       // 0: no channel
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

// From a text such as "R5G6B5", with the first channel in the highest bits. Little-endian words have one group for each
// byte.
constexpr PixelFormat MakePixelFormat(std::string_view channels, int byteGroups = 1,
                                      CompressionKind compression = CompressionKind::Raw, int variant = 0)
{
    PixelFormat format{compression, uint8_t(variant), 0, uint8_t((byteGroups - 1) << 4), {}};
    for (size_t i = 0; i * 2 < channels.size(); ++i)
        format.channels[i] = {uint8_t(channels[i * 2 + 1] - '0'),
                              uint8_t(std::string_view("XARGBL").find(channels[i * 2]))};
    return format;
}

// For the engine's own pictures; the names tell the order of the bytes in memory.
inline constexpr PixelFormat PixelFormatRgba8 = MakePixelFormat("A8B8G8R8", 4);
inline constexpr PixelFormat PixelFormatBgra8 = MakePixelFormat("A8R8G8B8", 4);
inline constexpr PixelFormat PixelFormatRgb8 = MakePixelFormat("R8G8B8");
inline constexpr PixelFormat PixelFormatA8 = MakePixelFormat("A8");
inline constexpr PixelFormat PixelFormatRgb565 = MakePixelFormat("R5G6B5", 2);
inline constexpr PixelFormat PixelFormatRgba4 = MakePixelFormat("R4G4B4A4", 2);

int ComparePixelFormats(const PixelFormat& a, const PixelFormat& b); // 0: equal; for sorted tables
int GetBitsPerPixel(const PixelFormat& format);
bool HasChannel(const PixelFormat& format, ChannelId id);

// How much is lost when the candidate replaces the wanted format; the lowest value is best.
uint32_t FormatDistance(const PixelFormat& wanted, const PixelFormat& candidate);

AsciiString DescribeChannels(const PixelFormat& format); // "A8B8G8R8"
PixelFormat ReadPixelFormat(BinaryReader& reader);
}
