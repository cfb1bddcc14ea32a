#pragma once

#include <vector>

namespace Tavrel
{
class Component;
class ComponentVisual;

// The enabled visual components that the parent lays out: its children, and those of children that have no place.
void CollectLaidOut(const Component& parent, std::vector<ComponentVisual*>& children);

// Places all that are docked in the parent's content rectangle: corners first, then edges, then what takes the rest.
void DockChildren(const Component& parent);
}
