/*
 * Orders, measures, describes and reads pixel formats. Equality rests on the same comparison that
 * sorts tables, so the two can't disagree. The search for a substitute adds up, for each wanted
 * channel, the cost of the cheapest candidate channel.
 */
#include "engine/render/PixelFormat.h"

#include <algorithm>
#include <cstdlib>

namespace Tavrel
{
namespace
{
int CompareChannels(const PixelFormat::Channel& a, const PixelFormat::Channel& b)
{
    if (a.bits != b.bits)
        return int(a.bits) - int(b.bits);
    // Both are empty here, so their identifiers don't matter, and formats that differ only in
    // these are equal.
    if (a.bits == 0)
        return 0;
    if (a.Id() != b.Id())
        return int(a.Id()) - int(b.Id());
    return int(a.IsSigned()) - int(b.IsSigned());
}

constexpr bool IsColour(ChannelId id) { return id == ChannelId::R || id == ChannelId::G || id == ChannelId::B; }

// The cost doubles with each bit of difference, and once more if the candidate is wider. For 8
// wanted bits, 8 cost 1 << 3 = 8 and 4 cost 1 << 7 = 128; for 4 wanted bits, 8 cost 1 << 8 = 256.
// A wrong channel adds a penalty, which is far smaller between a colour and grey.
uint32_t ChannelCost(const PixelFormat::Channel& wanted, const PixelFormat::Channel& candidate)
{
    constexpr uint32_t Near = 1u << 17;
    constexpr uint32_t Far = 1u << 27;

    const ChannelId w = wanted.Id();
    const ChannelId c = candidate.Id();
    if (w == ChannelId::X && c != ChannelId::X)
        return 0;
    uint32_t penalty = 0;
    if (w != c && w <= ChannelId::L)
    {
        const bool isStandIn = (IsColour(w) && c == ChannelId::L) || (w == ChannelId::L && IsColour(c));
        penalty = isStandIn ? Near : Far;
    }
    // The mask below keeps the shift under 32, as widths from a file can differ by up to 255.
    const int lostBits = std::abs(int(wanted.bits) - int(candidate.bits)) + 3 + (wanted.bits < candidate.bits ? 1 : 0);
    return penalty + (1u << (lostBits & 31));
}
}

// Rounds down, so 12 bits give 1 byte.
size_t PixelFormat::BytesPerPixel() const { return size_t(GetBitsPerPixel(*this)) / 8; }

bool PixelFormat::operator==(const PixelFormat& other) const { return ComparePixelFormats(*this, other) == 0; }

// The first difference decides, from compression down to the byte groups. The fields are bytes, so
// the subtractions can't overflow.
int ComparePixelFormats(const PixelFormat& a, const PixelFormat& b)
{
    if (a.compression != b.compression)
        return int(a.compression) - int(b.compression);
    if (a.variant != b.variant)
        return int(a.variant) - int(b.variant);
    if (const int difference = GetBitsPerPixel(a) - GetBitsPerPixel(b))
        return difference;
    for (size_t i = 0; i < a.channels.size(); ++i)
        if (const int difference = CompareChannels(a.channels[i], b.channels[i]))
            return difference;
    if (a.reserved != b.reserved)
        return int(a.reserved) - int(b.reserved);
    if (a.EndianFlag() != b.EndianFlag())
        return int(a.EndianFlag()) - int(b.EndianFlag());
    if (a.EndianGroupSize() != b.EndianGroupSize())
        return a.EndianGroupSize() - b.EndianGroupSize();
    return a.EndianGroupCount() - b.EndianGroupCount();
}

int GetBitsPerPixel(const PixelFormat& format)
{
    int bits = 0;
    for (const PixelFormat::Channel& channel : format.channels)
        bits += channel.bits;
    return bits;
}

bool HasChannel(const PixelFormat& format, ChannelId id)
{
    return std::any_of(format.channels.begin(), format.channels.end(),
                       [id](const PixelFormat::Channel& channel) { return channel.bits != 0 && channel.Id() == id; });
}

// Compares channels only, not compression or byte order. Several wanted channels may choose the
// same candidate channel, as three colours do with grey. The place counts too, so an exact match
// isn't 0: A8B8G8R8 against itself gives 8 * (0 + 1 + 2 + 3) = 48. Compare results only for the
// same wanted format.
uint32_t FormatDistance(const PixelFormat& wanted, const PixelFormat& candidate)
{
    uint32_t total = 0;
    for (const PixelFormat::Channel& channel : wanted.channels)
    {
        uint32_t place = 0;
        uint32_t cheapest = ChannelCost(channel, candidate.channels[0]);
        // On equal cost the earlier channel stays, which also keeps the place term low.
        for (uint32_t i = 1; i < candidate.channels.size(); ++i)
            if (const uint32_t cost = ChannelCost(channel, candidate.channels[i]); cost < cheapest)
            {
                cheapest = cost;
                place = i;
            }
        total += 8 * place + cheapest / 16;
    }
    return total;
}

AsciiString DescribeChannels(const PixelFormat& format)
{
    static constexpr std::string_view Letters = "XARGBL";
    AsciiString text;
    // Empty channels are written as well, so a format made from "R5G6B5" ends in X0.
    for (const PixelFormat::Channel& channel : format.channels)
    {
        if (channel.IsSigned())
            text.AppendChar('s');
        text.AppendChar(size_t(channel.Id()) < Letters.size() ? Letters[size_t(channel.Id())] : '?');
        text.AppendUnsigned(channel.bits);
    }
    return text;
}

PixelFormat ReadPixelFormat(BinaryReader& reader)
{
    PixelFormat format;
    format.compression = CompressionKind(reader.ReadU8());
    format.variant = reader.ReadU8();
    format.reserved = reader.ReadU8();
    // Files store the group count in the low bits, then the size, then the flag.
    const uint8_t stored = reader.ReadU8();
    // Moves the flag to bit 0, the size to bits 1 to 3 and the count to bits 4 to 7, where the
    // accessors expect them. Size and count are stored less one: 0x03 becomes 0x30, four groups of
    // one byte.
    format.endian = uint8_t(stored >> 7 | (stored >> 4 & 7) << 1 | (stored & 15) << 4);
    for (PixelFormat::Channel& channel : format.channels)
    {
        const uint8_t bits = reader.ReadU8();
        const uint8_t identifier = reader.ReadU8();
        // Checked before the assignment, so that a half-read channel isn't kept. It and those
        // after it stay empty, and the caller has to ask the reader whether it failed.
        if (reader.HasFailed())
            break;
        channel = {bits, identifier};
    }
    return format;
}
}
