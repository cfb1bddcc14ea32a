#pragma once

#include "engine/render/TextureImage.h"

namespace Tavrel
{
// Each reads one kind of picture file. Null if the bytes are of another kind or damaged. The image may refer to them.
using ImageDecoder = std::unique_ptr<TextureImage> (*)(std::span<const std::byte> file);

std::unique_ptr<TextureImage> DecodeKtx(std::span<const std::byte> file);
std::unique_ptr<TextureImage> DecodeTex(std::span<const std::byte> file); // the engine's own
std::unique_ptr<TextureImage> DecodeDds(std::span<const std::byte> file);
std::unique_ptr<TextureImage> DecodeSvg(std::span<const std::byte> file);        // one pixel for each unit
std::unique_ptr<TextureImage> DecodeCompactTex(std::span<const std::byte> file); // the engine's own, compressed
std::unique_ptr<TextureImage> DecodeImage(std::span<const std::byte> file);      // PNG and JPEG

// Tries all of them.
std::unique_ptr<TextureImage> DecodePicture(std::span<const std::byte> file);
}
