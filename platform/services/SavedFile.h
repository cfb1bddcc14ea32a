#pragma once

#include "platform/services/BackgroundQueue.h"

#include <json/value.h>

#include <filesystem>
#include <optional>
#include <string>

namespace Services
{
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// Replaces the file in one step: after a power failure it has either the old or the new contents.
bool ReplaceFile(const std::filesystem::path& path, std::string_view contents);

// A JSON file with the state of a service. It is written in the background.
class SavedFile
{
public:
    explicit SavedFile(std::filesystem::path path) : path(std::move(path)) {} // empty: nothing is saved

    Json::Value Load() const; // null without a file; a damaged file is renamed and kept
    void Save(const Json::Value& value, std::function<void(bool isWritten)> whenDone = {}); // called on another thread
    void Finish() { queue.Finish(); }

private:
    const std::filesystem::path path;
    BackgroundQueue queue;
};
}
