#pragma once

#include <filesystem>

namespace App
{

struct Options;

// Where the program finds and keeps its files. The folders that it writes into are made when they are missing.
struct Folders
{
    std::filesystem::path bundle;    // what came with the program; beside it unless the options say otherwise
    std::filesystem::path documents; // the player's own files
    std::filesystem::path caches;    // may be lost at any time

    static Folders Find(const Options& options);
};

// Holds a folder for this program alone, since two would overwrite each other's files.
class FolderLock
{
public:
    FolderLock() = default;
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

    bool Take(const std::filesystem::path& folder); // false when another program keeps it; one that ends is waited for

private:
    int file = -1;
};

}
