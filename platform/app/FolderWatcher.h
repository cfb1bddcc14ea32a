#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

namespace App
{

// Tells which files in a folder, and in those below it, somebody has written, moved or removed.
class FolderWatcher
{
public:
    explicit FolderWatcher(std::filesystem::path folder);
    FolderWatcher(const FolderWatcher&) = delete;
    FolderWatcher& operator=(const FolderWatcher&) = delete;
    ~FolderWatcher();

    bool IsWatching() const { return !folders.empty(); } // false when the system refuses it
    void Wait() const;                                   // until there is a change
    std::set<std::string> TakeChanges();                 // since the last time, as paths within the folder

private:
    void Watch(const std::filesystem::path& below, std::set<std::string>* found = nullptr);

    std::filesystem::path root;
    int events = -1;
    std::map<int, std::filesystem::path> folders; // by the system's number for each
};

}
