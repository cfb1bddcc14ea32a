#pragma once

#include <cstddef>
#include <span>
#include <vector>

namespace Tavrel
{
// These unpack pictures that are stored in blocks of 4 x 4 pixels. Missing blocks at the end stay zero.

// Blue, green, red, alpha. Variant 1 has blocks of 8 bytes, 2 and 3 explicit alpha, 4 and 5 interpolated alpha.
std::vector<std::byte> DecodeDxt(std::span<const std::byte> blocks, int width, int height, int variant);

// Red, green, blue
std::vector<std::byte> DecodeEtc(std::span<const std::byte> blocks, int width, int height);

// Red, green, blue, alpha; a byte of alpha for each pixel follows the blocks.
std::vector<std::byte> DecodeEtcWithAlpha(std::span<const std::byte> data, int width, int height);
}
