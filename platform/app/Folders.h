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

}
