#pragma once

#include "platform/services/BackgroundQueue.h"

#include <json/value.h>

#include <filesystem>
#include <optional>
#include <string>

namespace Services
{
std::optional<std::string> ReadFile(const std::filesystem::path& path);
// The new contents take the place of the old in one step, even when the power fails meanwhile.
bool ReplaceFile(const std::filesystem::path& path, std::string_view contents);

// What a service remembers from one start of the program to the next, as JSON. It is written in the background.
class SavedFile
{
public:
    explicit SavedFile(std::filesystem::path path) : path(std::move(path)) {} // an empty path: nothing is kept

    Json::Value Load() const; // null when there is none; one that is damaged is set aside
    void Save(const Json::Value& value, std::function<void(bool isWritten)> whenDone = {}); // from another thread
    void Finish() { queue.Finish(); }

private:
    const std::filesystem::path path;
    BackgroundQueue queue;
};
}
