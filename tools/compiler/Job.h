#pragma once

#include "engine/core/FileSystem.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Tavrel::ContentCompiler
{
// The state of a file when a job read or wrote it. If size and time are unchanged, the file needn't be hashed again.
struct FileState
{
    uint64_t size = 0;
    int64_t time = 0;
    uint64_t hash = 0;

    static FileState Of(const std::filesystem::path& file); // all zero if there is no such file
    bool IsStillTrue(const std::filesystem::path& file);    // remembers a new time if the content is the same
};

// Compiles some sources into one or more files of the bundle. Paths are relative, with slashes.
class Job
{
public:
    Job(std::filesystem::path sourceFolder, std::filesystem::path outputFolder, std::string group,
        std::vector<std::string> sources);

    const std::string& GetGroup() const { return group; }
    const std::vector<std::string>& GetSources() const { return sources; }
    const std::string& GetSource() const { return sources.front(); }

    // Reads a file of the content folder. The job runs again when this file changes, appears or disappears.
    FileBytes Read(const std::string& path);
    std::string ReadText(const std::string& path); // reports text that isn't UTF-8
    // The same for a file in the bundle that an earlier stage has written
    FileBytes ReadBuilt(const std::string& path);
    // Whether the content folder has this file. The job only runs again when it appears or disappears.
    bool Exists(const std::string& path);

    // Writes a file into the bundle, with its path in lower case.
    void Write(const std::string& path, std::span<const std::byte> bytes);
    void Write(const std::string& path, std::string_view text);

    // Reports a mistake to the person who edits the content. A job with errors runs again next time.
    void Error(const std::string& path, int line, std::string_view message); // line 0: the whole file
    void ErrorWithLine(const std::string& path, std::string_view message);   // "line 12: it has no name"
    bool HasErrors() const { return !errors.empty(); }

private:
    friend class Compiler;

    FileBytes ReadFrom(const std::filesystem::path& folder, const std::string& path,
                       std::map<std::string, FileState>& states);

    std::filesystem::path sourceFolder;
    std::filesystem::path outputFolder;
    std::string group;
    std::vector<std::string> sources;

    std::map<std::string, FileState> readSources;
    std::map<std::string, FileState> readBuilt;
    std::map<std::string, FileState> written;
    std::map<std::string, bool> lookedFor; // and whether it was there
    std::vector<std::string> errors;
};
}
