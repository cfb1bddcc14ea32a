#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

namespace App
{

// Writes pixels to a PNG file. They are red, green, blue, alpha, from the top row on. Like the screen, the picture is
// opaque. False if it can't be written.
bool WritePicture(const std::filesystem::path& file, int width, int height, std::span<const std::byte> pixels);

}
