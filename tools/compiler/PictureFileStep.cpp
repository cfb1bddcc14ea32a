/*
 * Takes over pictures and atlases that need no conversion: each is decoded once as a test, then
 * written with its bytes unchanged, or reported as an error. HasPicture lets other checks ask
 * whether a picture will exist, whether it comes from a drawing or from such a file.
 */
#include "engine/render/TextureAtlas.h"
#include "engine/render/decoders/ImageDecoders.h"
#include "platform/formats/Atlas.h"
#include "tools/compiler/PictureFiles.h"
#include "tools/compiler/Step.h"

// Pictures and atlases that are ready to use
namespace Tavrel::ContentCompiler
{
namespace
{
SmartPtr<TextureAtlas> ReadAtlas(Job& job, const std::string& path)
{
    auto atlas = MakeSmart<TextureAtlas>(1, 1, 0, TextureAtlas::Format::Rgba8);
    return atlas->Load(job.Read(path), path.c_str(), false) ? atlas : nullptr;
}

void CopyPicture(Job& job)
{
    const FileBytes file = job.Read(job.GetSource());
    if (DecodePicture(file))
        job.Write(job.GetSource(), file);
    else
        job.Error(job.GetSource(), 0, "it is damaged, or the game can't read this kind of picture");
}

// Atlases of figures and particles are texts.
void CopyAtlas(Job& job)
{
    const FileBytes file = job.Read(job.GetSource());
    std::string ignored;
    // The binary kind is tried first, then the text kind; one success is enough.
    if (ReadAtlas(job, job.GetSource()) || Formats::Atlas::Read(AsText(file), ignored))
        job.Write(job.GetSource(), file);
    else
        job.Error(job.GetSource(), 0, "it is damaged, or no atlas of pictures");
}

const RegisterStep pictures({.name = "picture files",
                             .groupOf = ByExtension({".dds", ".etc", ".jpeg", ".jpg", ".ktx", ".png", ".tex"}),
                             .compile = CopyPicture});
const RegisterStep atlases({.name = "atlas files", .groupOf = ByExtension({".atlas"}), .compile = CopyAtlas});
}

bool HasPicture(Job& job, const std::string& atlas, const std::string& picture)
{
    // For "art/sun.tex" either the drawing "art/sun.svg" or the file itself will do.
    if (atlas.empty())
        return job.Exists(WithExtension(picture, ".svg")) || job.Exists(picture);
    // Without a ready atlas, its name stands for a folder: "sun.tex" in "art/atlas_sky.atlas" is
    // looked for as "art/atlas_sky/sun.svg".
    if (!job.Exists(atlas))
        return job.Exists(WithExtension(atlas, "") + '/' + WithExtension(picture, ".svg"));
    const SmartPtr<TextureAtlas> file = ReadAtlas(job, atlas);
    return file && file->FindByName(picture.c_str());
}
}
