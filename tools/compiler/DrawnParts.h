#pragma once

#include "platform/formats/Atlas.h"
#include "tools/compiler/Job.h"

#include <map>
#include <optional>

namespace Tavrel::ContentCompiler
{
// Named groups from several drawings that are packed onto one page. The pivot of each is at 0,0.
struct DrawnParts
{
    struct Place // where a part is named
    {
        std::string file;
        int line = 0;
    };

    std::vector<std::string> drawings; // to search
    std::map<std::string, Place> names;
    float outline = 0; // width of the ink line around each part; 0: none
    float pixelsPerUnit = 1;
};

// Writes the page and its atlas as PATH.tex and PATH.atlas. Returns nothing after an error.
std::optional<Formats::Atlas> CompileParts(Job& job, const std::string& path, const DrawnParts& parts);
}
