/*
 * Unpacks compressed pictures into rows of bytes. DecodeBlocks walks over the blocks, lets a
 * decoder fill 16 pixels from each, and copies those that lie within the picture. The DXT decoder
 * combines a colour step with one of two alpha steps, while the ETC decoder has colours only, to
 * which DecodeEtcWithAlpha adds a separate plane of alpha. Block decoders must write all 16
 * pixels, as their buffer is reused from block to block.
 */
#include "engine/render/BlockDecoders.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace Tavrel
{
namespace
{
using Bytes = std::span<const std::byte>;

// Calls paint(block, x, y, emit) for each whole block; emit(i, pixel) stores its pixel i, counted along the rows.
template <size_t PixelSize, typename Decode>
std::vector<std::byte> DecodeBlocks(Bytes blocks, size_t blockSize, int width, int height, Decode decode)
{
    using Pixel = std::array<uint8_t, PixelSize>;
    // Starts as zeros, which is what remains where blocks are missing. Width and height must not
    // be negative.
    std::vector<std::byte> pixels(size_t(width) * size_t(height) * PixelSize);
    std::array<Pixel, 16> decoded;
    size_t at = 0;
    // Blocks at the right and bottom edges may reach beyond the picture: 6 x 5 pixels take 2 x 2
    // blocks, and the second block of a row gives only its first 2 columns.
    for (int y = 0; y < height; y += 4)
        for (int x = 0; x < width; x += 4, at += blockSize)
        {
            // An incomplete block at the end is not decoded.
            if (at + blockSize > blocks.size())
                return pixels;
            decode(blocks.subspan(at, blockSize), decoded);
            for (int row = 0; row < std::min(4, height - y); ++row)
                for (int column = 0; column < std::min(4, width - x); ++column)
                {
                    const size_t to = (size_t(y + row) * size_t(width) + size_t(x + column)) * PixelSize;
                    const Pixel& pixel = decoded[size_t(row * 4 + column)];
                    std::transform(pixel.begin(), pixel.end(), pixels.begin() + std::ptrdiff_t(to),
                                   [](uint8_t value) { return std::byte(value); });
                }
        }
    return pixels;
}

// The lowest byte comes first: 0x34, 0x12 gives 0x1234. The count may be smaller than T, as for
// the 6 bytes of alpha indices, but not larger.
template <typename T>
T LittleEndian(Bytes bytes, size_t at, size_t count)
{
    T value = 0;
    for (size_t i = count; i-- > 0;)
        value = T(value << 8 | T(bytes[at + i]));
    return value;
}

using Bgra = std::array<uint8_t, 4>;

// The top bits are repeated at the bottom so that the full range is reached: 31 becomes 248 | 7 =
// 255, where a shift alone would end at 248.
Bgra From565(uint16_t colour)
{
    const int red = colour >> 11;
    const int green = colour >> 5 & 63;
    const int blue = colour & 31;
    return {uint8_t(blue << 3 | blue >> 2), uint8_t(green << 2 | green >> 4), uint8_t(red << 3 | red >> 2), 255};
}

Bgra Mix(const Bgra& a, const Bgra& b, int partsOfA, int partsOfB)
{
    Bgra mixed;
    for (size_t i = 0; i < 4; ++i)
        mixed[i] = uint8_t((a[i] * partsOfA + b[i] * partsOfB) / (partsOfA + partsOfB));
    return mixed;
}

void DecodeDxtColours(Bytes block, bool mayBeTransparent, std::array<Bgra, 16>& pixels)
{
    const auto first = LittleEndian<uint16_t>(block, 0, 2);
    const auto second = LittleEndian<uint16_t>(block, 2, 2);
    const Bgra a = From565(first);
    const Bgra b = From565(second);
    std::array<Bgra, 4> palette{a, b, Mix(a, b, 2, 1), Mix(a, b, 1, 2)};
    // The order of the two stored colours selects the palette. If the first isn't larger, there is
    // one colour halfway between them, and index 3 is transparent black. Blocks with their own
    // alpha keep four colours in either order.
    if (mayBeTransparent && first <= second)
    {
        palette[2] = Mix(a, b, 1, 1);
        palette[3] = {};
    }
    auto indices = LittleEndian<uint32_t>(block, 4, 4);
    for (Bgra& pixel : pixels)
    {
        pixel = palette[indices & 3];
        indices >>= 2;
    }
}

void DecodeExplicitAlpha(Bytes block, std::array<Bgra, 16>& pixels)
{
    auto values = LittleEndian<uint64_t>(block, 0, 8);
    for (Bgra& pixel : pixels)
    {
        // Multiplying by 17 spreads 4 bits over the whole range: 15 becomes 255, and 8 becomes
        // 136.
        pixel[3] = uint8_t((values & 15) * 17);
        values >>= 4;
    }
}

void DecodeInterpolatedAlpha(Bytes block, std::array<Bgra, 16>& pixels)
{
    const int first = int(block[0]);
    const int second = int(block[1]);
    std::array<int, 8> alphas{first, second, 0, 0, 0, 0, 0, 255};
    // A larger first value gives six steps in between: 255 and 0 lead to 218 for index 2.
    // Otherwise there are four, and indices 6 and 7 keep the fixed values 0 and 255: 0 and 255
    // lead to 51 for index 2.
    const int steps = first > second ? 7 : 5;
    for (int i = 1; i < steps; ++i)
        alphas[size_t(i) + 1] = (first * (steps - i) + second * i) / steps;
    auto indices = LittleEndian<uint64_t>(block, 2, 6);
    for (Bgra& pixel : pixels)
    {
        pixel[3] = uint8_t(alphas[indices & 7]);
        indices >>= 3;
    }
}

// Each half of an ETC block has a base colour, and a row of this table by which its pixels are brighter or darker.
constexpr int EtcModifiers[8][4] = {{2, 8, -2, -8},     {5, 17, -5, -17},   {9, 29, -9, -29},     {13, 42, -13, -42},
                                    {18, 60, -18, -60}, {24, 80, -24, -80}, {33, 106, -33, -106}, {47, 183, -47, -183}};

void DecodeEtcBlock(Bytes block, std::array<std::array<uint8_t, 3>, 16>& pixels)
{
    const unsigned flags = unsigned(block[3]);
    const bool isDifferential = flags & 2;
    const bool isSplitIntoRows = flags & 1;
    int bases[2][3];
    for (size_t channel = 0; channel < 3; ++channel)
    {
        const int value = int(block[channel]);
        if (isDifferential)
        {
            // The upper 5 bits are the first base, the lower 3 a signed difference to the second.
            // 0x87 holds 16 and -1, so the bases are 16 and 15, widened to 132 and 123.
            const int first = value >> 3;
            const int difference = (value & 7) - (value & 4 ? 8 : 0);
            const int second = (first + difference) & 31;
            bases[0][channel] = first << 3 | first >> 2;
            bases[1][channel] = second << 3 | second >> 2;
        }
        else
        {
            // Two separate bases of 4 bits each: 0xF3 gives 255 and 51.
            bases[0][channel] = (value >> 4) * 17;
            bases[1][channel] = (value & 15) * 17;
        }
    }
    const int* modifiers[2] = {EtcModifiers[flags >> 5], EtcModifiers[flags >> 2 & 7]};
    // The two bits of each index are stored apart, in two 16-bit words with the high byte first.
    // The high bit selects a darker modifier, the low bit the stronger one.
    const unsigned highBits = unsigned(block[4]) << 8 | unsigned(block[5]);
    const unsigned lowBits = unsigned(block[6]) << 8 | unsigned(block[7]);
    for (unsigned x = 0; x < 4; ++x)
        for (unsigned y = 0; y < 4; ++y)
        {
            const unsigned place = x * 4 + y; // indices count down the columns
            // The halves lie one above the other when split into rows, otherwise side by side. For
            // x = 1 and y = 2, place is 6, and half is 1 with rows but 0 without.
            const unsigned half = (isSplitIntoRows ? y : x) / 2;
            const int modifier = modifiers[half][(highBits >> place & 1) << 1 | (lowBits >> place & 1)];
            for (size_t channel = 0; channel < 3; ++channel)
                pixels[y * 4 + x][channel] = uint8_t(std::clamp(bases[half][channel] + modifier, 0, 255));
        }
}
}

std::vector<std::byte> DecodeDxt(Bytes blocks, int width, int height, int variant)
{
    const bool hasAlphaBlock = variant >= 2;
    return DecodeBlocks<4>(blocks, hasAlphaBlock ? 16 : 8, width, height,
                           [&](Bytes block, std::array<Bgra, 16>& pixels)
                           {
                               // Colours are the last 8 bytes of a block, after its alpha if it
                               // has any. They must be decoded first, because they set alpha as
                               // well, and the alpha step then overwrites it.
                               DecodeDxtColours(block.last(8), !hasAlphaBlock, pixels);
                               if (variant == 2 || variant == 3)
                                   DecodeExplicitAlpha(block, pixels);
                               else if (hasAlphaBlock)
                                   DecodeInterpolatedAlpha(block, pixels);
                           });
}

std::vector<std::byte> DecodeEtc(Bytes blocks, int width, int height)
{
    return DecodeBlocks<3>(blocks, 8, width, height, DecodeEtcBlock);
}

std::vector<std::byte> DecodeEtcWithAlpha(Bytes data, int width, int height)
{
    const size_t count = size_t(width) * size_t(height);
    std::vector<std::byte> pixels(count * 4);
    // Checked before the subtraction below, which would wrap around for shorter data.
    if (data.size() < count)
        return pixels;
    // The alpha plane is taken from the end, and all bytes before it count as blocks: 8 x 8 pixels
    // have 32 bytes of blocks and 64 of alpha.
    const std::vector<std::byte> colours = DecodeEtc(data.first(data.size() - count), width, height);
    const Bytes alphas = data.last(count);
    for (size_t i = 0; i < count; ++i)
    {
        std::copy_n(&colours[i * 3], 3, &pixels[i * 4]);
        pixels[i * 4 + 3] = alphas[i];
    }
    return pixels;
}
}
