#pragma once

#include <vector>

namespace Tavrel
{
class Component;
class ComponentVisual;

// Collects the enabled visual components that the parent lays out: its children, and the children of those that have no
// position themselves.
void CollectLaidOut(const Component& parent, std::vector<ComponentVisual*>& children);

// Arranges all docked children in the parent's content rectangle: first corners, then edges, then those that fill the
// rest.
void DockChildren(const Component& parent);
}
