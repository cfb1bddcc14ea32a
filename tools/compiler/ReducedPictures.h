#pragma once

#include "engine/render/TextureImage.h"
#include "tools/compiler/Job.h"

namespace Tavrel::ContentCompiler
{
// Writes a picture of the interface, and beside it the one of half its size that most screens show: making that takes
// far longer than reading it.
void WriteWithReduced(Job& job, const std::string& path, const TextureImage& image);
}
