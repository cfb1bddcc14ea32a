/*
 * Carries the editor's folders through reading and writing a list. Bind uses a key made from the
 * list's, so "items" gives "items_tree", and drops entries whose record the list lacks; the list
 * must therefore be read first. A tree without children leaves the current one unchanged.
 */
#include "game/defs/DefFolderTree.h"

#include "game/defs/DefList.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefFolderTree::NodeType> = MakeNames("folder", "item");

void DefFolderTree::Bind(JsonSerializer& json, const char* listKey, const DefListBase& list)
{
    const AsciiString key = AsciiString(listKey) + "_tree";
    if (json.IsReading())
    {
        Node fresh;
        json.Field(key.CString(), fresh);
        if (fresh.children.empty())
            return;
        root.assign(1, std::move(fresh));
        root[0].DropMissing(list);
    }
    else if (!root.empty())
        json.Field(key.CString(), root[0]);
}

void DefFolderTree::Node::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    // An item ends here with its record's id and only folders go on, so type must be bound first.
    if (type == NodeType::Item)
        return json.Field("guid", record);
    json.Field("uid", number);
    json.Field("folder_name", name);
    json.Field("folder_color_idx", colour);
    json.List("childs", children);
}

void DefFolderTree::Node::DropMissing(const DefListBase& list)
{
    // Prunes this level before going deeper. Folders stay even when nothing is left in them.
    std::erase_if(children,
                  [&](const Node& child) { return child.type == NodeType::Item && !list.FindRecord(child.record); });
    for (Node& child : children)
        child.DropMissing(list);
}
}
