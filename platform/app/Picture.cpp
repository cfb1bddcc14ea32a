/*
 * Drops the alpha byte of each pixel and lets stb_image_write encode the other three as a PNG
 * file.
 */
#include "platform/app/Picture.h"

#include <vector>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#include <stb_image_write.h>

namespace App
{

bool WritePicture(const std::filesystem::path& file, int width, int height, std::span<const std::byte> pixels)
{
    const size_t count = size_t(width) * size_t(height);
    // The signs are tested first, since a negative side becomes a huge number in `count`.
    if (width <= 0 || height <= 0 || pixels.size() < count * 4)
        return false;
    std::vector<std::byte> colours;
    colours.reserve(count * 3);
    for (size_t i = 0; i < count; ++i)
        colours.insert(colours.end(), &pixels[i * 4], &pixels[i * 4] + 3);
    return stbi_write_png(file.c_str(), width, height, 3, colours.data(), width * 3) != 0;
}

}
