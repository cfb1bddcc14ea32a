#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

namespace App
{

// Notices which files in a folder and its subfolders were written, moved or deleted.
class FolderWatcher
{
public:
    explicit FolderWatcher(std::filesystem::path folder);
    FolderWatcher(const FolderWatcher&) = delete;
    FolderWatcher& operator=(const FolderWatcher&) = delete;
    ~FolderWatcher();

    bool IsWatching() const { return !folders.empty(); } // false if the system refuses
    void Wait() const;                                   // until there is a change
    std::set<std::string> TakeChanges();                 // since the last call, as paths within the folder

private:
    void Watch(const std::filesystem::path& below, std::set<std::string>* found = nullptr);

    std::filesystem::path root;
    int events = -1;
    std::map<int, std::filesystem::path> folders; // by the system's numbers for them
};

}
