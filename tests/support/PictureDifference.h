#pragma once

#include <cstddef>
#include <span>

namespace Tavrel
{
// How far two pictures are apart, of 255 in a channel. Colours count as much as they are seen.
struct PictureDifference
{
    double mean = 0;
    double worst = 0; // the mean of the 8 x 8 pixels that differ most
};

// Both have red, green, blue and alpha for each pixel.
PictureDifference ComparePictures(std::span<const std::byte> a, std::span<const std::byte> b, int width);
}
