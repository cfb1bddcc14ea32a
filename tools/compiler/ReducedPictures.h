#pragma once

#include "engine/render/TextureImage.h"
#include "tools/compiler/Job.h"

namespace Tavrel::ContentCompiler
{
// Writes a picture of the interface and a copy at half its size, which most displays show. Scaling in the game would
// take much longer than reading the copy.
void WriteWithReduced(Job& job, const std::string& path, const TextureImage& image);
}
