/*
 * Weights each colour by its alpha, sums the differences of the four channels per pixel, and
 * averages them over the whole picture and over blocks of 8 x 8 pixels, of which the worst counts.
 */
#include "tests/support/PictureDifference.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <vector>

namespace Tavrel
{
PictureDifference ComparePictures(std::span<const std::byte> a, std::span<const std::byte> b, int width)
{
    constexpr int Side = 8;
    const int columns = (width + Side - 1) / Side;
    // The division drops a partial last row of blocks, so one more row is added. For 20 x 16
    // pixels, that makes 3 columns and 3 rows, the last one empty, which is why a count of 0 is
    // handled below.
    std::vector<std::array<double, 2>> blocks(a.size() / 4 / size_t(width) / Side * size_t(columns) + size_t(columns));
    PictureDifference difference;
    for (size_t pixel = 0; pixel < a.size() / 4; ++pixel)
    {
        double sum = 0;
        for (size_t i = pixel * 4; i < pixel * 4 + 4; ++i) // weights colours by their alpha
        {
            const int alphaA = int(a[pixel * 4 + 3]);
            const int alphaB = int(b[pixel * 4 + 3]);
            sum += i % 4 == 3 ? std::abs(alphaA - alphaB) : std::abs(int(a[i]) * alphaA - int(b[i]) * alphaB) / 255.0;
        }
        auto& [total, count] = blocks[size_t(int(pixel) / width / Side * columns + int(pixel) % width / Side)];
        total += sum / 4;
        ++count;
        difference.mean += sum / double(a.size());
    }
    for (const auto& [total, count] : blocks)
        difference.worst = std::max(difference.worst, count > 0 ? total / count : 0);
    return difference;
}
}
