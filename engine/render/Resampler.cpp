/*
 * Scales uncompressed pictures in two ways. If the height shrinks, whole pixels are picked and
 * copied; otherwise rows are decoded, scaled to the new width, blended vertically and encoded
 * again. The row being decoded lies in the shared scratch buffer, so Read makes sense only after
 * LoadRow has filled it, and one object can't decode two rows at once.
 */
#include "engine/render/Resampler.h"

#include <algorithm>
#include <cstring>

namespace Tavrel
{
namespace
{
// Positions and weights count in 65536ths of a pixel.
constexpr uint32_t One = 1 << 16;

// From 2 to 4 pixels the step is 32768, half a pixel. Rounding down keeps each multiple below the
// target size inside the source.
uint32_t GetStep(int from, int to) { return uint32_t((uint64_t(from) << 16) / uint64_t(to)); }

// The weights add up to One, so the result can't exceed 32 bits, and One / 2 rounds it to the
// nearest value.
template <typename Values>
Values Blend(const Values& before, const Values& after, uint32_t fraction)
{
    Values blended;
    for (size_t i = 0; i < blended.size(); ++i)
        blended[i] = uint32_t((uint64_t(after[i]) * fraction + uint64_t(before[i]) * (One - fraction) + One / 2) >> 16);
    return blended;
}
}

Resampler::Resampler(const PixelFormat& format, int fromWidth, int fromHeight, int toWidth, int toHeight)
    : format(format), layout(format), fromWidth(fromWidth), fromHeight(fromHeight), toWidth(toWidth), toHeight(toHeight)
{
}

bool Resampler::Resample(std::span<const std::byte> from, std::span<std::byte> to)
{
    // The sizes are checked first because they are divisors later and must not be negative when
    // they become size_t. On failure the target isn't touched.
    if (!layout.IsValid() || std::min({fromWidth, fromHeight, toWidth, toHeight}) < 1 ||
        from.size() < layout.Size() * size_t(fromWidth) * size_t(fromHeight) ||
        to.size() < layout.Size() * size_t(toWidth) * size_t(toHeight))
        return false;
    // Only the height decides: 100 x 100 to 200 x 50 picks pixels even though the width grows.
    if (toHeight < fromHeight)
        PickPixels(from, to);
    else
        GrowHeight(from, to);
    return true;
}

// Puts each channel at the top of 32 bits, so that blending needn't know its width. 255 in 8 bits
// becomes 0xFF000000, and StoreRow shifts it back.
Resampler::Values Resampler::Read(size_t pixel) const
{
    const uint64_t bits = layout.Load(&scratch[pixel * layout.Size()]);
    Values values{};
    for (size_t i = 0; i < values.size(); ++i)
        if (const PixelLayout::Channel& channel = layout.Channels()[i]; channel.bits)
            values[i] = uint32_t(channel.Get(bits) << (32 - channel.bits));
    return values;
}

void Resampler::LoadRow(std::span<const std::byte> from, int y, std::vector<Values>& row)
{
    const size_t rowSize = layout.Size() * size_t(fromWidth);
    scratch.resize(rowSize);
    SwapEndianGroups(scratch, from.subspan(rowSize * size_t(y), rowSize), format);
    row.resize(size_t(toWidth));
    // An equal width goes through WidenRow with a step of One and fractions of 0, which leaves the
    // values unchanged.
    if (toWidth >= fromWidth)
        WidenRow(row);
    else
        NarrowRow(row);
}

void Resampler::WidenRow(std::vector<Values>& row) const
{
    const uint32_t step = GetStep(fromWidth, toWidth);
    uint64_t position = 0;
    for (Values& target : row)
    {
        const size_t left = std::min(size_t(position >> 16), size_t(fromWidth - 1));
        // The last pixel has no right neighbour and is blended with itself. Widening 0 and 200 to
        // four pixels gives 0, 100, 200, 200.
        const size_t right = std::min(left + 1, size_t(fromWidth - 1));
        target = Blend(Read(left), Read(right), uint32_t(position % One));
        position += step;
    }
}

// Averages the stretch of source that each target pixel covers. From 3 to 2 pixels the step is
// 98304, so the first target takes pixel 0 whole and half of pixel 1: 90 and 30 give (90 + 15) /
// 1.5 = 70.
void Resampler::NarrowRow(std::vector<Values>& row) const
{
    const uint32_t step = GetStep(fromWidth, toWidth);
    uint64_t start = 0;
    for (Values& target : row)
    {
        const uint64_t end = start + step;
        std::array<uint64_t, 4> sums{};
        for (uint64_t at = start; at < end;)
        {
            // Ends the piece at the next pixel border or at the end of the stretch, so its length
            // is the weight of one source pixel.
            const uint64_t next = std::min((at / One + 1) * One, end);
            const Values values = Read(std::min(size_t(at / One), size_t(fromWidth - 1)));
            for (size_t i = 0; i < sums.size(); ++i)
                sums[i] += uint64_t(values[i]) * (next - at);
            at = next;
        }
        for (size_t i = 0; i < sums.size(); ++i)
            target[i] = uint32_t((sums[i] + One / 2) / step);
        start = end;
    }
}

void Resampler::StoreRow(const std::vector<Values>& row, std::span<std::byte> to, int y) const
{
    const size_t rowSize = layout.Size() * size_t(toWidth);
    const std::span<std::byte> target = to.subspan(rowSize * size_t(y), rowSize);
    for (size_t x = 0; x < row.size(); ++x)
    {
        uint64_t pixel = 0;
        for (size_t i = 0; i < row[x].size(); ++i)
            if (const PixelLayout::Channel& channel = layout.Channels()[i]; channel.bits)
                pixel |= uint64_t(row[x][i] >> (32 - channel.bits)) << channel.shift;
        layout.Store(&target[x * layout.Size()], pixel);
    }
    // The pixels were written in bit order and are brought into stored order in place.
    SwapEndianGroups(target, target, format);
}

void Resampler::GrowHeight(std::span<const std::byte> from, std::span<std::byte> to)
{
    const uint32_t step = GetStep(fromHeight, toHeight);
    std::vector<Values> top;
    std::vector<Values> bottom;
    std::vector<Values> mixed(static_cast<size_t>(toWidth));
    LoadRow(from, 0, top);
    bottom = top;
    int loaded = -1; // the row in `top`
    uint64_t position = 0;
    for (int y = 0; y < toHeight; ++y, position += step)
    {
        // Neighbouring target rows often lie between the same two source rows, which are then
        // decoded just once. From 2 to 4 rows, the upper one is 0, 0, 1, 1.
        if (const int row = int(position >> 16); row != loaded)
        {
            loaded = row;
            LoadRow(from, row, top);
            // Below the last row the same row is used again, so the bottom edge isn't blended with
            // anything else.
            LoadRow(from, std::min(row + 1, fromHeight - 1), bottom);
        }
        for (size_t x = 0; x < mixed.size(); ++x)
            mixed[x] = Blend(top[x], bottom[x], uint32_t(position % One));
        StoreRow(mixed, to, y);
    }
}

void Resampler::PickPixels(std::span<const std::byte> from, std::span<std::byte> to) const
{
    const uint64_t stepX = GetStep(fromWidth, toWidth);
    const uint64_t stepY = GetStep(fromHeight, toHeight);
    for (size_t y = 0; y < size_t(toHeight); ++y)
        for (size_t x = 0; x < size_t(toWidth); ++x)
        {
            // From 4 to 2 rows this takes rows 0 and 2. Pixels are copied in stored order, so no
            // decoding or swapping is needed.
            const size_t source = (y * stepY >> 16) * size_t(fromWidth) + (x * stepX >> 16);
            std::memcpy(&to[(y * size_t(toWidth) + x) * layout.Size()], &from[source * layout.Size()], layout.Size());
        }
}
}
