#pragma once

#include "engine/render/TextureImage.h"

namespace Tavrel
{
// Converts the first level of every layer to another, uncompressed format. Null if the format is already the same or
// can't be converted: the source must be uncompressed, DXT or ETC.
std::unique_ptr<AllocatedTextureImage> ConvertTextureImage(const TextureImage& source, const PixelFormat& target);
}
