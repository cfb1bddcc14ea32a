/*
 * Turns a skeleton and its drawings into the files that the game loads. CompileSkeleton reads the
 * source, has CompileParts make an atlas from what GetParts lists, fits the skeleton to that atlas
 * and only then writes it. A failure at any of these points ends the job before the .skel is
 * written.
 */
#include "platform/skeleton/SkeletonFile.h"
#include "platform/skeleton/SkeletonSource.h"
#include "tools/compiler/DrawnParts.h"
#include "tools/compiler/Step.h"

// NAME.skeleton becomes NAME.skel, and its drawn parts become NAME.atlas and NAME.tex.
namespace Tavrel::ContentCompiler
{
namespace
{
using Skeletal::SkeletonSource;

DrawnParts GetParts(const std::string& path, const SkeletonSource& source)
{
    DrawnParts parts;
    parts.outline = source.outline;
    parts.pixelsPerUnit = source.pixelsPerUnit;
    // Drawings are named relative to the skeleton: "arm.svg" in "skeletons/cat/cat.skeleton" is
    // "skeletons/cat/arm.svg".
    for (const std::string& drawing : source.drawings)
        parts.drawings.push_back(std::filesystem::path(path).replace_filename(drawing).generic_string());
    const std::vector<Skeletal::Attachment>& attachments = source.data.attachments;
    // The index also finds the attachment's line, so both must keep the same order. Clipping
    // attachments ask for no part. If several attachments use one part, the first one's place is
    // kept.
    for (size_t i = 0; i < attachments.size(); ++i)
        if (attachments[i].kind != Skeletal::Attachment::Kind::Clipping)
            parts.names.try_emplace(attachments[i].part, DrawnParts::Place{path, source.GetLine(i)});
    return parts;
}

void CompileSkeleton(Job& job)
{
    const std::string& path = job.GetSource();
    std::string error;
    std::optional<SkeletonSource> source = SkeletonSource::Read(job.ReadText(path), error);
    if (!source)
        return job.ErrorWithLine(path, error);
    const std::optional<Formats::Atlas> atlas = CompileParts(job, WithExtension(path, ""), GetParts(path, *source));
    if (!atlas)
        return;
    // Comes after CompileParts because it needs the finished atlas, and before writing because it
    // can still fail.
    if (!source->FitTo(*atlas, error))
        return job.Error(path, 0, error);
    job.Write(WithExtension(path, ".skel"), Skeletal::WriteSkeleton(source->data));
}

const RegisterStep
    step({.name = "skeletons", .version = 5, .groupOf = ByExtension({".skeleton"}), .compile = CompileSkeleton});

// The step above reads these; this one only keeps them from being reported as unknown files.
const RegisterStep
    drawings({.name = "skeleton drawings", .groupOf = ByExtension({".svg"}, "skeletons/"), .compile = [](Job&) {}});
}
}
