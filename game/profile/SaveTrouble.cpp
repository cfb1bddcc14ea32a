#include "game/profile/SaveTrouble.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Hash.h"

#include <cstdlib>
#include <deque>
#include <mutex>
#include <set>
#include <string>

namespace Tavrel
{
namespace
{
std::mutex mutex;
std::deque<SaveTrouble> waiting;
std::set<std::pair<SaveTrouble::Kind, AsciiString>> known;

// As players write it
AsciiString GetFolder()
{
    std::string folder(FileSystem::GetInstance().GetFolder(HashName("save")).View());
    while (folder.ends_with('/'))
        folder.pop_back();
    const char* home = std::getenv("HOME");
    if (home && *home && folder.starts_with(std::string(home) + "/"))
        folder.replace(0, std::string_view(home).size(), "~");
    return AsciiString(folder);
}
}

void ReportSaveTrouble(SaveTrouble::Kind kind, const AsciiString& file)
{
    const std::scoped_lock lock(mutex);
    if (known.emplace(kind, file).second)
        waiting.push_back({kind, GetFolder() + "/\n" + file});
}

void ForgetSaveTroubles()
{
    const std::scoped_lock lock(mutex);
    waiting.clear();
    known.clear();
}

std::optional<SaveTrouble> TakeSaveTrouble()
{
    const std::scoped_lock lock(mutex);
    if (waiting.empty())
        return {};
    SaveTrouble first = waiting.front();
    waiting.pop_front();
    return first;
}
}
