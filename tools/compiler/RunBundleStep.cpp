#include "engine/core/Format.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSprite.h"
#include "game/defs/JsonFiles.h"
#include "game/gameplay/world/RunContent.h"
#include "tools/compiler/BundleFile.h"
#include "tools/compiler/RecordCheck.h"
#include "tools/compiler/SourceReading.h"
#include "tools/compiler/Step.h"

#include <set>

namespace Tavrel::ContentCompiler
{
namespace
{
constexpr int AfterRecords = 1; // runs after the records step, which reports their errors

// False if a file can't be read, which the records step has reported.
bool ReadRecords(Job& job, const DefDatabase& database, SourceReading& reading)
{
    for (const std::string& path : job.GetSources())
    {
        const std::string text = job.ReadText(path);
        const JsonPtr file(json_loadb(text.data(), text.size(), 0, nullptr));
        if (!file)
            return false;
        reading.BeginFile(text, file.get());
        for (const DefDatabase::Entry& entry : database.GetEntries())
            if (path == Format("json/{0}.json", entry.name).View())
                database.Read(entry, file.get(), reading);
    }
    return true;
}

using Sounds = std::set<std::string>;

// Writes a bundle and adds its sounds to those of all runs.
void WriteBundle(Job& job, const AsciiString& name, Sounds& runSounds, const std::function<void(RunContent&)>& add)
{
    RunContent content;
    add(content);
    BundleFile bundle;
    for (const DefSprite* sprite : content.GetSprites())
        bundle.AddFigure({sprite->filename.CString(), sprite->filenameSkel.CString(), sprite->skin.CString()});
    for (const AsciiString& picture : content.GetPictures())
        bundle.AddScenery(picture.CString());
    for (const AsciiString& sound : content.GetSounds())
        bundle.AddSound(sound.CString());
    bundle.Write(job, name.CString());
    runSounds.insert(bundle.GetSounds().begin(), bundle.GetSounds().end());
}

// Particles can appear everywhere. Sounds that don't belong to a place are played by menus and by the game itself.
void WriteStartBundle(Job& job, const Sounds& runSounds)
{
    RunContent content;
    content.AddAllSounds();
    BundleFile bundle;
    bundle.AddScenery("particles/particles.tex");
    for (const AsciiString& sound : content.GetSounds())
        if (!runSounds.contains(sound.CString()))
            bundle.AddSound(sound.CString());
    bundle.Write(job, "start", true);
}

// Writes a bundle for each place, with everything that can appear there
void WriteRunBundles(Job& job)
{
    const DefDatabase database;
    SourceReading reading;
    if (!ReadRecords(job, database, reading))
        return;
    CheckEmitters(job, reading);
    Sounds sounds;
    for (const DefLab& lab : GetDefs<DefLab>())
        WriteBundle(job, RunContent::GetBundleName(lab), sounds, [&](RunContent& content) { content.Add(&lab); });
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        WriteBundle(job, RunContent::GetBundleName(mode), sounds, [&](RunContent& content) { content.Add(&mode); });
    WriteBundle(job, RunContent::BossRushBundle, sounds, [](RunContent& content) { content.AddBossRush(); });
    WriteBundle(job, RunContent::CommonBundle, sounds, [](RunContent& content) { content.AddCommonThings(); });
    WriteStartBundle(job, sounds);
}

const RegisterStep step({.name = "bundles of runs",
                         .version = GetProgramVersion(),
                         .stage = AfterRecords,
                         .groupOf = [](const std::string& path)
                         { return path.starts_with("json/") && path.ends_with(".json") ? "runs" : std::string(); },
                         .compile = WriteRunBundles});
}
}
