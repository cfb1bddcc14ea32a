#pragma once

#include "engine/core/Guid.h"

#include <vector>

namespace Tavrel
{
class DefListBase;
class JsonSerializer;

// How an editor of the content sorts the records of a list into folders. The game only keeps it, so that a list that is
// written again has lost nothing.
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
        Guid record; // of an item
        std::vector<Node> children;
    };

    std::vector<Node> root; // none when the file has no tree
};
}
