#pragma once

#include "engine/render/TextureImage.h"

namespace Tavrel
{
// Reads one kind of picture file. None when the bytes are of another kind, or damaged. The image may point into them.
using ImageDecoder = std::unique_ptr<TextureImage> (*)(std::span<const std::byte> file);

std::unique_ptr<TextureImage> DecodeKtx(std::span<const std::byte> file);
std::unique_ptr<TextureImage> DecodeTex(std::span<const std::byte> file); // the engine's own
std::unique_ptr<TextureImage> DecodeDds(std::span<const std::byte> file);
std::unique_ptr<TextureImage> DecodeSvg(std::span<const std::byte> file);        // a unit becomes a pixel
std::unique_ptr<TextureImage> DecodeCompactTex(std::span<const std::byte> file); // the engine's own, packed
std::unique_ptr<TextureImage> DecodeImage(std::span<const std::byte> file);      // PNG and JPEG

// Tries all of them.
std::unique_ptr<TextureImage> DecodePicture(std::span<const std::byte> file);
}
