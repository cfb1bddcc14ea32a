#pragma once

#include <cstddef>
#include <span>

namespace Tavrel
{
// The difference between two pictures, from 0 to 255 per channel. Colours are weighted by their alpha.
struct PictureDifference
{
    double mean = 0;
    double worst = 0; // average of the 8 x 8 pixels that differ most
};

// Both pictures contain red, green, blue and alpha for each pixel.
PictureDifference ComparePictures(std::span<const std::byte> a, std::span<const std::byte> b, int width);
}
