#include "platform/gpu/shader/ShaderTranslator.h"
#include "tools/compiler/Step.h"

#include <algorithm>

namespace Tavrel::ContentCompiler
{
namespace
{
// Files that the game reads unchanged
constexpr std::string_view Extensions[] = {".anim", ".bin", ".binmodel", ".bmp",  ".dat", ".gltf",
                                           ".mesh", ".msh", ".otf",      ".skel", ".ttf", ".txt"};

std::string TakeOwn(const std::string& path)
{
    const bool isOwn =
        std::any_of(std::begin(Extensions), std::end(Extensions),
                    [&](std::string_view extension) { return AsciiString(path).EndsWithNoCase(extension); });
    return isOwn ? path : std::string();
}

void Copy(Job& job) { job.Write(job.GetSource(), job.Read(job.GetSource())); }

const RegisterStep step({.name = "copy", .groupOf = TakeOwn, .compile = Copy});

void CopySound(Job& job)
{
    if (AsText(job.Read(job.GetSource())).starts_with("OggS"))
        Copy(job);
    else
        job.Error(job.GetSource(), 0, "it isn't an Ogg file");
}

const RegisterStep sounds({.name = "sounds", .groupOf = ByExtension(".ogg"), .compile = CopySound});

// The game translates shaders for the device on which it runs.
void CopyShader(Job& job)
{
    Gpu::ShaderError error;
    Gpu::TranslateShader(job.ReadText(job.GetSource()), error);
    if (error.IsSet())
        job.Error(job.GetSource(), error.line, error.text);
    else
        Copy(job);
}

const RegisterStep shaders({.name = "shaders", .groupOf = ByExtension(".metal"), .compile = CopyShader});
}
}
