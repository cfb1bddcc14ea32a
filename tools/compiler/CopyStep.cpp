#include "tools/compiler/Step.h"

#include <algorithm>

namespace Tavrel::ContentCompiler
{
namespace
{
// Files that the game reads unchanged
constexpr std::string_view Extensions[] = {".anim", ".bin",   ".binmodel", ".bmp", ".dat", ".gltf",
                                           ".mesh", ".metal", ".ogg",      ".otf", ".ttf", ".txt"};

std::string TakeOwn(const std::string& path)
{
    const bool isOwn = std::any_of(std::begin(Extensions), std::end(Extensions),
                                   [&](std::string_view extension) { return path.ends_with(extension); });
    return isOwn ? path : std::string();
}

void Copy(Job& job) { job.Write(job.GetSource(), job.Read(job.GetSource())); }

const RegisterStep step({.name = "copy", .groupOf = TakeOwn, .compile = Copy});
}
}
