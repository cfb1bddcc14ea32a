#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

namespace App
{

// Writes a PNG of the pixels: red, green, blue, alpha, from the top row. The file has no transparent parts, as the
// screen has none. False when it can't be written.
bool WritePicture(const std::filesystem::path& file, int width, int height, std::span<const std::byte> pixels);

}
