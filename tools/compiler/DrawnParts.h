#pragma once

#include "platform/formats/Atlas.h"
#include "tools/compiler/Job.h"

#include <optional>
#include <set>

namespace Tavrel::ContentCompiler
{
// Groups of drawings that become one page, each around its pivot at 0,0.
struct DrawnParts
{
    std::vector<std::string> drawings; // in which they are looked for
    std::set<std::string> names;
    float outline = 0; // width of the ink line that they inherit; 0 for none
    float pixelsPerUnit = 1;
};

// Writes the page and its atlas as PATH.tex and PATH.atlas. Nothing after an error, which the job is told.
std::optional<Formats::Atlas> CompileParts(Job& job, const std::string& path, const DrawnParts& parts);
}
