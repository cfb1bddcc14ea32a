#pragma once

#include "engine/core/FileSystem.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Tavrel::ContentCompiler
{
// What a job read or wrote, as it was then. Size and time spare reading files that nobody has touched.
struct FileState
{
    uint64_t size = 0;
    int64_t time = 0;
    uint64_t hash = 0;

    static FileState Of(const std::filesystem::path& file); // all zero when there is none
    bool IsStillTrue(const std::filesystem::path& file);    // takes over a new time when the contents are the same
};

// One piece of work: some sources that become one or more files of the bundle. Paths are relative, with slashes.
class Job
{
public:
    Job(std::filesystem::path sourceFolder, std::filesystem::path outputFolder, std::string group,
        std::vector<std::string> sources);

    const std::string& GetGroup() const { return group; }
    const std::vector<std::string>& GetSources() const { return sources; }
    const std::string& GetSource() const { return sources.front(); }

    // Reads a file of the content folder. The job runs again when one that it has read changes, appears or is gone.
    FileBytes Read(const std::string& path);
    std::string ReadText(const std::string& path);
    // The same for a file that an earlier stage has written into the bundle.
    FileBytes ReadBuilt(const std::string& path);

    // Writes a file of the bundle. Its path is made lower case, as all names there are.
    void Write(const std::string& path, std::span<const std::byte> bytes);
    void Write(const std::string& path, std::string_view text);

    // What is wrong, for the person who edits the content. A job with errors runs again the next time.
    void Error(const std::string& path, int line, std::string_view message); // line 0: the file as a whole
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
    std::vector<std::string> errors;
};
}
