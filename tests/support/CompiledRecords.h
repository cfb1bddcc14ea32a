#pragma once

#include "engine/core/AsciiString.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

// Compiles the records and tables of a content folder, with the output of some other steps, and mounts them as the
// game's bundle while this object exists.
class CompiledRecords
{
public:
    explicit CompiledRecords(const std::filesystem::path& content = PROJECT_FOLDER "/content",
                             const std::set<std::string>& stepNames = {"records"});
    ~CompiledRecords();

    const std::vector<std::string>& GetErrors() const { return errors; } // without the path of the content folder

private:
    std::filesystem::path bundle;
    std::vector<std::string> errors;
};

// Adds records to a list of the game's database, in the list's file format. Records refer to each other by id.
void AddRecords(std::string_view list, const Tavrel::AsciiString& text);
