/*
 * Resolves a textual path to a component, starting from a given component or, with the prefix,
 * from the root. FindComponent splits the path into names with a separator and keys in brackets,
 * and FindStep takes one step for each name. The first step that finds nothing ends the search
 * with null.
 */
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
// Finds the component for the next name in a path.
Component* FindStep(Component& from, char how, const AsciiString& name)
{
    const Component* root = UserInterfaceManager::GetInstance().GetRoot();
    Component* start = &from;
    if (how == ':')
        start = from.FindParentScreen();
    else if (how == '^' && (start = from.GetUIParent()) == root)
        start = &from; // above a screen there is nothing

    // An empty name stays at the starting point, so a lone "^" gives the parent and a lone ":" the
    // screen.
    if (!start || name.IsEmpty() || name.EqualsNoCase(std::string_view("this")))
        return start;
    if (name.EqualsNoCase(std::string_view("parent")))
        return start->GetUIParent() == root ? nullptr : start->GetUIParent();
    if (name.EqualsNoCase(std::string_view("parentscreen")))
        return start->FindParentScreen();
    if (how == '@')
        return start->FindDescendant(name);
    if (how != '^')
        return start->FindChild(name);
    // Begins with the starting point itself, then climbs, and gives up at the root.
    while (start && start != root && !start->GetName().EqualsNoCase(name))
        start = start->GetUIParent();
    return start == root ? nullptr : start;
}
}

Component* Component::FindComponent(std::string_view path) const
{
    constexpr std::string_view RootPrefix = "$ROOT_Screen$";
    constexpr std::string_view Separators = ".:@^[";

    auto* component = const_cast<Component*>(this);
    if (path.starts_with('$'))
    {
        if (!EqualsNoCase(path.substr(0, RootPrefix.size()), RootPrefix))
            return nullptr;
        component = UserInterfaceManager::GetInstance().GetRoot();
        path.remove_prefix(RootPrefix.size());
    }
    if (path.empty())
        return nullptr;

    bool isAfterKey = false;
    while (component && !path.empty())
    {
        if (path[0] == '[')
        {
            const size_t end = path.find(']');
            // In "[12]" the bracket ends at 3, so the key is the 2 characters from position 1.
            // Without a closing bracket, the rest of the path is the key.
            component = component->GetIndexedChild(path.substr(1, end == path.npos ? end : end - 1));
            path.remove_prefix(end == path.npos ? path.size() : end + 1);
            isAfterKey = true;
            continue;
        }
        const bool hasSeparator = Separators.find(path[0]) != Separators.npos;
        // After a key, a name needs a separator: "[2].x" is valid, "[2]x" gives null. Another key
        // may follow directly.
        if (isAfterKey && !hasSeparator)
            return nullptr;
        const char how = hasSeparator ? path[0] : '.';
        // Removes one character or none. A name without a separator is treated as if it came after
        // a dot, which means a direct child.
        path.remove_prefix(hasSeparator);
        const std::string_view name = path.substr(0, path.find_first_of(Separators));
        if (name.find(']') != name.npos)
            return nullptr;
        component = FindStep(*component, how, name);
        path.remove_prefix(name.size());
        isAfterKey = false;
    }
    return component;
}
}
