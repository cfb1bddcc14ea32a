#pragma once

#include "engine/models/LabModel.h"

#include <tiny_gltf.h>

namespace Tavrel
{
// A custom property of a node, a clip or a material: the words of its name, and its value
struct LabExtra
{
    std::vector<AsciiString> words;
    AsciiString text;
    double number = 0;
    bool isText = false;
    bool isNumber = false;
    bool isTrue = false;
};

std::vector<LabExtra> ReadLabExtras(const tinygltf::Value& extras);

// They enter what they know. The first one returns whether the node has a script.
bool ApplyLabExtras(LabNodeScript& node, const std::vector<LabExtra>& extras);
void ApplyLabExtras(LabAnimation& clip, const std::vector<LabExtra>& extras);

std::vector<AsciiString> SplitLabText(std::string_view text, std::string_view separator); // drops an empty last part
}
