/*
 * Collects problems with saved games from any thread and hands them out one at a time, oldest
 * first. The same kind and file are queued only once, even after they have been taken. A failure
 * to write is also held in notSaved, which lasts until EndNotSaved and isn't consumed by reading
 * it.
 */
#include "game/profile/SaveTrouble.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Hash.h"

#include <cstdlib>
#include <string>

namespace Tavrel
{
namespace
{
// With "~" for the home folder
AsciiString GetFolder()
{
    std::string folder(FileSystem::GetInstance().GetFolder(HashName("save")).View());
    // Report adds its own slash.
    while (folder.ends_with('/'))
        folder.pop_back();
    const char* home = std::getenv("HOME");
    // The slash after the home folder keeps /home/ab from matching /home/abc/save, while
    // /home/ab/save becomes ~/save.
    if (home && *home && folder.starts_with(std::string(home) + "/"))
        folder.replace(0, std::string_view(home).size(), "~");
    return AsciiString(folder);
}
}

void SaveTroubles::Report(SaveTrouble::Kind kind, const AsciiString& file)
{
    const std::scoped_lock lock(mutex);
    const SaveTrouble trouble{kind, GetFolder() + "/\n" + file};
    // Set before the check for duplicates, so that a repeated failure counts again after
    // EndNotSaved.
    if (kind == SaveTrouble::Kind::NotSaved)
        notSaved = trouble;
    if (known.emplace(kind, file).second)
        waiting.push_back(trouble);
}

void SaveTroubles::EndNotSaved()
{
    const std::scoped_lock lock(mutex);
    notSaved.reset();
}

std::optional<SaveTrouble> SaveTroubles::GetNotSaved()
{
    const std::scoped_lock lock(mutex);
    return notSaved;
}

std::optional<SaveTrouble> SaveTroubles::Take()
{
    const std::scoped_lock lock(mutex);
    if (waiting.empty())
        return {};
    SaveTrouble first = waiting.front();
    waiting.pop_front();
    return first;
}

// Without an instance the report is dropped.
void ReportSaveTrouble(SaveTrouble::Kind kind, const AsciiString& file)
{
    if (SaveTroubles* troubles = SaveTroubles::GetInstance())
        troubles->Report(kind, file);
}

std::optional<SaveTrouble> TakeSaveTrouble()
{
    SaveTroubles* troubles = SaveTroubles::GetInstance();
    return troubles ? troubles->Take() : std::nullopt;
}
}
