#pragma once

#include <map>
#include <string>

// Creates a zip archive with these files.
std::string MakeArchive(const std::map<std::string, std::string>& files);
