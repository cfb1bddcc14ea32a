/*
 * Registers three steps that put a source into the bundle byte for byte. Plain files are copied
 * unseen, while sounds and shaders are copied only after their content passes a check, so a
 * failing source leaves an error and no output.
 */
#include "platform/gpu/shader/ShaderTranslator.h"
#include "tools/compiler/Step.h"

namespace Tavrel::ContentCompiler
{
namespace
{
void Copy(Job& job) { job.Write(job.GetSource(), job.Read(job.GetSource())); }

// Files that the game reads unchanged
const RegisterStep step({.name = "copy",
                         .groupOf = ByExtension({".anim", ".bin", ".binmodel", ".bmp", ".dat", ".gltf", ".mesh", ".msh",
                                                 ".otf", ".skel", ".ttf", ".txt"}),
                         .compile = Copy});

void CopySound(Job& job)
{
    // An Ogg stream begins with these four bytes; an empty or shorter file fails here too.
    if (AsText(job.Read(job.GetSource())).starts_with("OggS"))
        Copy(job);
    else
        job.Error(job.GetSource(), 0, "it isn't an Ogg file");
}

const RegisterStep sounds({.name = "sounds", .groupOf = ByExtension({".ogg"}), .compile = CopySound});

// The game translates shaders for the device on which it runs.
void CopyShader(Job& job)
{
    Gpu::ShaderError error;
    // The translation itself is dropped: only the error matters, as the bundle gets the original
    // text.
    Gpu::TranslateShader(job.ReadText(job.GetSource()), error);
    if (error.IsSet())
        job.Error(job.GetSource(), error.line, error.text);
    else
        Copy(job);
}

const RegisterStep shaders({.name = "shaders", .groupOf = ByExtension({".metal"}), .compile = CopyShader});
}
}
