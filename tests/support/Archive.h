#pragma once

#include <map>
#include <string>

// A zip archive with these files.
std::string MakeArchive(const std::map<std::string, std::string>& files);
