/*
 * Gathers all emitters and drawings under the particles folder in a single job. CompileParticles
 * reads each source by itself first, so that a mistake is reported with its own file and line, and
 * collects the pictures that the emitters name. It then reads the joined text once more, and
 * CompileParts gets the drawings and names before the text is written.
 */
#include "platform/particles/EmitterData.h"
#include "tools/compiler/DrawnParts.h"
#include "tools/compiler/Step.h"

// Puts all emitters into one file, and their pictures onto one page.
namespace Tavrel::ContentCompiler
{
namespace
{
constexpr std::string_view Folder = "particles/";
constexpr float PixelsPerUnit = 3; // sharp enough on most phones for something that flies past

void CompileParticles(Job& job)
{
    const std::string target = "particles/particles";
    DrawnParts parts;
    parts.pixelsPerUnit = PixelsPerUnit;
    std::string text;
    for (const std::string& path : job.GetSources())
    {
        if (path.ends_with(".svg"))
        {
            parts.drawings.push_back(path);
            continue;
        }
        const std::string source = job.ReadText(path);
        std::string error;
        const std::optional<std::vector<Particles::EmitterData>> emitters = Particles::ReadEmitters(source, error);
        if (!emitters)
        {
            job.ErrorWithLine(path, error);
            continue;
        }
        for (const Particles::EmitterData& emitter : *emitters)
            for (const Particles::Spray& spray : emitter.sprays)
                for (const Particles::Picture& picture : spray.pictures)
                    parts.names.try_emplace(picture.name, DrawnParts::Place{path, picture.line});
        // The line break keeps the last line of one file apart from the first of the next. Files
        // with mistakes never get here.
        text += source + '\n';
    }
    std::string error;
    if (!Particles::ReadEmitters(text, error)) // finds names that two files use
        job.Error(job.GetGroup(), 0, error);
    // The emitters are only written if their pictures succeeded.
    if (CompileParts(job, target, parts))
        job.Write(target + ".ptc", text);
}

const RegisterStep step({.name = "particles",
                         .version = 3,
                         .groupOf =
                             [](const std::string& path)
                         {
                             const bool isSource = path.ends_with(".particles") || path.ends_with(".svg");
                             return path.starts_with(Folder) && isSource ? "particles" : std::string();
                         },
                         .compile = CompileParticles});
}
}
