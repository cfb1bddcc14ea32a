#pragma once

#include "engine/render/PixelConversion.h"

#include <vector>

namespace Tavrel
{
// Scales uncompressed pictures. It filters them, except when they get lower: then it picks rows of the original.
class Resampler
{
public:
    Resampler(const PixelFormat& format, int fromWidth, int fromHeight, int toWidth, int toHeight);

    // False if a side is too short or pixels aren't whole bytes.
    bool Resample(std::span<const std::byte> from, std::span<std::byte> to);

private:
    using Values = std::array<uint32_t, 4>; // the channels, each in the highest bits

    Values Read(size_t pixel) const; // from the row in `scratch`
    void LoadRow(std::span<const std::byte> from, int y, std::vector<Values>& row);
    void StoreRow(const std::vector<Values>& row, std::span<std::byte> to, int y) const;
    void WidenRow(std::vector<Values>& row) const;
    void NarrowRow(std::vector<Values>& row) const;
    void GrowHeight(std::span<const std::byte> from, std::span<std::byte> to);
    void PickPixels(std::span<const std::byte> from, std::span<std::byte> to) const;

    PixelFormat format;
    PixelLayout layout;
    int fromWidth;
    int fromHeight;
    int toWidth;
    int toHeight;
    std::vector<std::byte> scratch;
};
}
