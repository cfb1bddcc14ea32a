#pragma once

#include <string_view>

namespace Tavrel
{
class Component;

// Follows a path of handles, as in "panel.title": each is searched below the element before it. An empty path leads to
// the root.
Component* FindByHandles(Component& root, std::string_view path);
}
