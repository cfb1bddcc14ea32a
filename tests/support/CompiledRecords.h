#pragma once

#include "engine/core/AsciiString.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

// Records and tables of a content folder, and what other steps make of it, compiled and mounted as the game's bundle
// while this lives.
class CompiledRecords
{
public:
    explicit CompiledRecords(const std::filesystem::path& content = PROJECT_FOLDER "/content",
                             const std::set<std::string>& stepNames = {"records"});
    ~CompiledRecords();

    const std::vector<std::string>& GetErrors() const { return errors; } // after the content folder's path

private:
    std::filesystem::path bundle;
    std::vector<std::string> errors;
};

// Adds records to a list of the game's database, in the text of its file. They refer to others by their ids.
void AddRecords(std::string_view list, const Tavrel::AsciiString& text);
