/*
 * Resolves a dotted path step by step, taking the first visual component in tree order that has
 * the handle, without trying later matches if the remaining path fails there.
 */
#include "engine/ui/components/Handles.h"

#include "engine/ui/components/ComponentVisual.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
Component* FindHandle(Component& root, std::string_view handle)
{
    for (Component* component = root.GetFirstChild(); component; component = component->GetNextInTree(&root))
        if (auto* visual = GameCore::Cast<ComponentVisual>(component); visual && *visual->handle == handle)
            return visual;
    return nullptr;
}
}

Component* FindByHandles(Component& root, std::string_view path)
{
    Component* found = &root;
    while (found && !path.empty())
    {
        const std::string_view handle = path.substr(0, path.find('.'));
        // Removes the dot as well; the last handle has none, hence the limit.
        path.remove_prefix(std::min(handle.size() + 1, path.size()));
        found = FindHandle(*found, handle);
    }
    return found;
}
}
