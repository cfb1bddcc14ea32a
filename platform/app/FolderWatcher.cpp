/*
 * Follows a folder tree with inotify, which watches single folders and not what is below them.
 * Watch therefore goes through the subfolders and notes the path for each watch number, and
 * TakeChanges uses these notes to turn events back into paths. It also calls Watch for folders
 * that appear later. The descriptor doesn't block, so waiting is left to Wait.
 */
#include "platform/app/FolderWatcher.h"

#include <poll.h>
#include <sys/inotify.h>
#include <unistd.h>

namespace App
{

namespace
{
constexpr uint32_t Changes = IN_CLOSE_WRITE | IN_MOVED_TO | IN_MOVED_FROM | IN_DELETE | IN_CREATE | IN_ONLYDIR;
}

FolderWatcher::FolderWatcher(std::filesystem::path folder)
    : root(std::move(folder)), events(inotify_init1(IN_NONBLOCK | IN_CLOEXEC))
{
    Watch("");
}

FolderWatcher::~FolderWatcher()
{
    if (events >= 0)
        close(events);
}

// A new folder may already have files when we begin to watch it.
void FolderWatcher::Watch(const std::filesystem::path& below, std::set<std::string>* found)
{
    // The watch has to come before the listing. A file that is made in between may then show up
    // twice, which the set absorbs, but it isn't missed.
    const int number = inotify_add_watch(events, (root / below).c_str(), Changes);
    if (number < 0)
        return;
    folders[number] = below;
    std::error_code error;
    for (auto entry = std::filesystem::directory_iterator(root / below, error);
         !error && entry != std::filesystem::directory_iterator(); entry.increment(error))
        if (const std::filesystem::path path = below / entry->path().filename(); entry->is_directory(error))
            Watch(path, found);
        else if (found)
            found->insert(path.string());
}

void FolderWatcher::Wait() const
{
    pollfd wanted{events, POLLIN, 0};
    poll(&wanted, 1, -1);
}

std::set<std::string> FolderWatcher::TakeChanges()
{
    std::set<std::string> changed;
    // The events are read in place, so the buffer needs their alignment.
    alignas(inotify_event) char buffer[16384];
    for (ssize_t length = 0; (length = read(events, buffer, sizeof buffer)) > 0;)
        for (const char* at = buffer; at < buffer + length;)
        {
            const auto& event = *reinterpret_cast<const inotify_event*>(at);
            // The length of the name differs between events and includes its padding, so this
            // leads to the next event.
            at += sizeof event + event.len;
            const auto folder = folders.find(event.wd);
            // Events without a name are about the watched folder itself.
            if (folder == folders.end() || event.len == 0)
                continue;
            const std::filesystem::path path = folder->second / event.name;
            if ((event.mask & IN_ISDIR) == 0 && (event.mask & IN_CREATE) == 0) // reported when it is written
                changed.insert(path.string());
            else if ((event.mask & IN_ISDIR) != 0 && (event.mask & (IN_CREATE | IN_MOVED_TO)) != 0)
                Watch(path, &changed);
        }
    return changed;
}

}
