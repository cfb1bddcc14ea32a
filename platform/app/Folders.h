#pragma once

#include <filesystem>

namespace App
{

struct Options;

// Where the program's files are. Folders that it writes to are created.
struct Folders
{
    std::filesystem::path bundle;    // the installed content; next to the program, unless the options say otherwise
    std::filesystem::path documents; // the player's own files
    std::filesystem::path caches;    // may be deleted at any time

    static Folders Find(const Options& options);
};

// Locks a folder for this program. Two would overwrite each other's files.
class FolderLock
{
public:
    FolderLock() = default;
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

    bool Take(const std::filesystem::path& folder); // waits for a program that is ending; false if another one has it

private:
    int file = -1;
};

}
