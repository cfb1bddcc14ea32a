#pragma once

#include "platform/formats/Atlas.h"
#include "tools/compiler/Job.h"

#include <optional>
#include <set>

namespace Tavrel::ContentCompiler
{
// Named groups from several drawings that are packed onto one page. The pivot of each is at 0,0.
struct DrawnParts
{
    std::vector<std::string> drawings; // to search
    std::set<std::string> names;
    float outline = 0; // width of the ink line around each part; 0: none
    float pixelsPerUnit = 1;
};

// Writes the page and its atlas as PATH.tex and PATH.atlas. Returns nothing after an error.
std::optional<Formats::Atlas> CompileParts(Job& job, const std::string& path, const DrawnParts& parts);
}
