#pragma once

#include "engine/core/Guid.h"

#include <vector>

namespace Tavrel
{
class DefListBase;
class JsonSerializer;

// The folders in which the content editor shows a list's records. The game doesn't use them, but keeps them when it
// writes a list.
class DefFolderTree
{
public:
    enum class NodeType
    {
        Folder,
        Item
    };

    void Bind(JsonSerializer& json, const char* listKey, const DefListBase& list);

private:
    struct Node
    {
        void Bind(JsonSerializer& json);
        void DropMissing(const DefListBase& list);

        NodeType type = NodeType::Folder;
        AsciiString name;
        int colour = 0;
        int number = 0;
        Guid record; // set for items, empty for folders
        std::vector<Node> children;
    };

    std::vector<Node> root; // empty when the file has no tree
};
}
