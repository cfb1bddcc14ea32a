/*
 * Converts uncompressed pixels between channel layouts, treating each pixel as one 64-bit number.
 * The conversion first works out a rule for each target channel, then loads each source pixel,
 * fetches and rescales its channels by these rules and stores the result. It expects bit order, so
 * pixels stored in reversed groups must go through the group swap before it, and the result once
 * more if the target format has groups. Nothing is kept between calls.
 */
#include "engine/render/PixelConversion.h"

#include <algorithm>
#include <cstring>

namespace Tavrel
{
namespace
{
struct Value
{
    uint64_t bits = 0;
    int width = 0;
};

// Widening fills up with ones, so that white stays white and 0 stays 0.
uint64_t Rescale(Value value, int width)
{
    // Narrowing keeps the highest bits: 200 in 8 bits becomes 25 in 5 bits.
    if (width <= value.width)
        return value.bits >> (value.width - width);
    // 16 in 5 bits becomes 16 * 8 + 7 = 135 in 8 bits, and 31 becomes 255.
    const int added = width - value.width;
    return value.bits ? value.bits << added | ((uint64_t(1) << added) - 1) : 0;
}

// How one channel of the target comes from a source pixel
struct ChannelRule
{
    enum class Kind
    {
        Copy,
        Opaque,
        Average,
        Zero
    };

    Kind kind = Kind::Zero;
    PixelLayout::Channel from;
    int bits = 0;
    int shift = 0;
};

const PixelLayout::Channel* FindChannel(const PixelLayout& layout, ChannelId id)
{
    const PixelLayout::Channel* found = nullptr;
    for (const PixelLayout::Channel& channel : layout.Channels())
        if (channel.id == id && channel.bits != 0)
            found = &channel; // the last one counts
    return found;
}

bool IsColour(ChannelId id) { return id == ChannelId::R || id == ChannelId::G || id == ChannelId::B; }

ChannelRule MakeRule(const PixelLayout::Channel& target, const PixelLayout& source)
{
    // The same channel in the source wins, then grey for a missing colour, then opaque alpha or
    // averaged grey. What is left stays Zero, such as a colour when the source has neither it nor
    // grey.
    ChannelRule rule{ChannelRule::Kind::Zero, {}, target.bits, target.shift};
    const PixelLayout::Channel* from = FindChannel(source, target.id);
    const PixelLayout::Channel* grey = FindChannel(source, ChannelId::L);
    // Average divides by 3, so all three colours must be there.
    const bool hasColours =
        FindChannel(source, ChannelId::R) && FindChannel(source, ChannelId::G) && FindChannel(source, ChannelId::B);
    if (!from && IsColour(target.id))
        from = grey;
    if (from)
    {
        rule.kind = ChannelRule::Kind::Copy;
        rule.from = *from;
    }
    else if (target.id == ChannelId::A)
        rule.kind = ChannelRule::Kind::Opaque;
    else if (target.id == ChannelId::L && hasColours)
        rule.kind = ChannelRule::Kind::Average;
    return rule;
}

uint64_t Average(const PixelLayout& layout, uint64_t pixel)
{
    uint64_t sum = 0;
    // Each channel moves to the top of 64 bits, so that widths can differ, and is divided before
    // it is added, so that three full channels can't overflow. Red 255 with green and blue 0 gives
    // 85 in 8 bits.
    for (const PixelLayout::Channel& channel : layout.Channels())
        if (IsColour(channel.id) && channel.bits != 0)
            sum += (channel.Get(pixel) << (64 - channel.bits)) / 3;
    return sum;
}
}

PixelLayout::PixelLayout(const PixelFormat& format)
{
    int shift = GetBitsPerPixel(format);
    const bool isWide = std::any_of(format.channels.begin(), format.channels.end(),
                                    [](const PixelFormat::Channel& channel) { return channel.bits > 32; });
    // Otherwise size stays 0, which marks the layout as invalid, for example with 12 bits per
    // pixel.
    if (shift % 8 == 0 && shift <= 64 && !isWide)
        size = size_t(shift) / 8;
    for (size_t i = 0; i < channels.size(); ++i)
    {
        // A8R8G8B8 starts at 32 and gets the shifts 24, 16, 8 and 0.
        shift -= format.channels[i].bits;
        channels[i] = {format.channels[i].Id(), format.channels[i].bits, shift};
    }
}

void SwapEndianGroups(std::span<std::byte> target, std::span<const std::byte> source, const PixelFormat& format)
{
    const size_t length = std::min(target.size(), source.size());
    const size_t size = size_t(format.EndianGroupSize());
    const size_t count = size_t(format.EndianGroupCount());
    const size_t unit = size * count;
    if (count == 1)
    {
        if (length)
            std::memmove(target.data(), source.data(), length);
        return;
    }
    // Holds the largest unit, 16 groups of 8 bytes. Without this buffer, swapping in place would
    // overwrite groups that are still to be read.
    std::array<std::byte, 8 * 16> swapped;
    for (size_t start = 0; start + unit <= length; start += unit)
    {
        // Groups change places but keep their inner order: two groups of two bytes turn 0 1 2 3
        // into 2 3 0 1. Bytes after the last whole unit aren't written.
        for (size_t group = 0; group < count; ++group)
            std::memcpy(&swapped[(count - 1 - group) * size], &source[start + group * size], size);
        std::memcpy(&target[start], swapped.data(), unit);
    }
}

void ConvertChannels(std::span<std::byte> target, const PixelFormat& targetFormat, std::span<const std::byte> source,
                     const PixelFormat& sourceFormat)
{
    const PixelLayout from(sourceFormat);
    const PixelLayout to(targetFormat);
    // The sizes are divisors below, so an invalid layout has to leave here, with the target
    // unchanged.
    if (!from.IsValid() || !to.IsValid())
        return;
    std::array<ChannelRule, 4> rules;
    for (size_t i = 0; i < rules.size(); ++i)
        rules[i] = MakeRule(to.Channels()[i], from);

    const size_t count = std::min(target.size() / to.Size(), source.size() / from.Size());
    for (size_t i = 0; i < count; ++i)
    {
        const uint64_t pixel = from.Load(&source[i * from.Size()]);
        uint64_t result = 0;
        for (const ChannelRule& rule : rules)
        {
            Value value;
            switch (rule.kind)
            {
            case ChannelRule::Kind::Copy: value = {rule.from.Get(pixel), rule.from.bits}; break;
            // Narrowing these 32 ones gives full alpha at each valid width.
            case ChannelRule::Kind::Opaque: value = {0xFFFFFFFF, 32}; break;
            case ChannelRule::Kind::Average: value = {Average(from, pixel), 64}; break;
            case ChannelRule::Kind::Zero: continue;
            }
            // A channel without bits must be skipped: the average is 64 bits wide, and a shift by
            // 64 is undefined.
            if (rule.bits)
                result |= Rescale(value, rule.bits) << rule.shift;
        }
        to.Store(&target[i * to.Size()], result);
    }
}

void MultiplyByAlpha(std::span<std::byte> pixels)
{
    for (size_t i = 0; i + 4 <= pixels.size(); i += 4)
    {
        // Adding 127 rounds to the nearest value: 200 with alpha 128 gives 25727 / 255 = 100.
        // Alpha itself stays, so a second call would darken the pixels again.
        const unsigned alpha = unsigned(pixels[i + 3]);
        for (size_t channel = i; alpha != 255 && channel < i + 3; ++channel)
            pixels[channel] = std::byte((unsigned(pixels[channel]) * alpha + 127) / 255);
    }
}
}
