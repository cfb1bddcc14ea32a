#pragma once

#include "engine/render/TextureImage.h"
#include "tools/compiler/Job.h"

namespace Tavrel::ContentCompiler
{
// Writes a picture of the interface and a copy at half its size, which most displays use. Reading the copy is much
// faster than reducing the picture in the game.
void WriteWithReduced(Job& job, const std::string& path, const TextureImage& image);
}
