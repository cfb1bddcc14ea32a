#pragma once

#include "platform/services/BackgroundQueue.h"

#include <json/value.h>

#include <filesystem>
#include <optional>
#include <string>
#include <system_error>

namespace Services
{
// Returns nothing if the file can't be read, and why. Without a file, that is no_such_file_or_directory.
std::optional<std::string> ReadFile(const std::filesystem::path& path, std::error_code& error);
// Replaces the file in one step: after a power failure it has either the old or the new contents.
bool ReplaceFile(const std::filesystem::path& path, std::string_view contents);

// A JSON file with the state of a service. It is written in the background.
class SavedFile
{
public:
    explicit SavedFile(std::filesystem::path path) : path(std::move(path)) {} // empty: nothing is saved

    Json::Value Load() const; // null without a file; one that can't be read is renamed and kept
    // For the service to call after loading, with what it would save now. If that isn't what was loaded, the file has
    // entries that the service doesn't understand and would lose with its next save, so a copy of the file is kept.
    void CheckLoaded(const Json::Value& loaded, const Json::Value& understood) const;
    void Save(const Json::Value& value, std::function<void(bool isWritten)> whenDone = {}); // called on another thread
    void Finish() { queue.Finish(); }

private:
    std::filesystem::path GetAsidePath() const;

    const std::filesystem::path path;
    bool wasWritten = true; // the last time; only for the queue's thread
    BackgroundQueue queue;
};
}
