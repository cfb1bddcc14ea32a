#include "platform/app/Folders.h"

#include "platform/app/Options.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

namespace App
{

namespace
{

constexpr const char* ProgramName = "quillmere";

// The folder in the desktop's settings, if that is an absolute path, or else its usual place in the home folder.
std::filesystem::path UserFolder(const char* variable, const char* usualPlace)
{
    if (const char* chosen = std::getenv(variable); chosen && chosen[0] == '/')
        return std::filesystem::path(chosen) / ProgramName;
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home && home[0] ? home : "/tmp") / usualPlace / ProgramName;
}

std::filesystem::path ProgramFolder()
{
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}

}

Folders Folders::Find(const Options& options)
{
    Folders folders;
    folders.bundle = options.bundle.empty() ? ProgramFolder() / "bundle" : options.bundle;
    if (options.documents.empty())
    {
        folders.documents = UserFolder("XDG_DATA_HOME", ".local/share");
        folders.caches = UserFolder("XDG_CACHE_HOME", ".cache");
    }
    else
    {
        // If the documents folder is given, the program writes nowhere else.
        folders.documents = options.documents;
        folders.caches = options.documents / "caches";
    }
    for (std::filesystem::path* folder : {&folders.documents, &folders.caches})
    {
        std::error_code error;
        *folder = std::filesystem::absolute(*folder, error);
        std::filesystem::create_directories(*folder, error);
    }
    return folders;
}

FolderLock::~FolderLock()
{
    if (file >= 0)
        close(file);
}

bool FolderLock::Take(const std::filesystem::path& folder)
{
    constexpr int Attempts = 20;
    constexpr useconds_t Pause = 100'000;
    file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    for (int attempt = 0; file >= 0 && flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++attempt)
    {
        if (attempt == Attempts)
            return false;
        usleep(Pause);
    }
    return true; // also true if folders can't be locked on this system
}

}
