#pragma once

#include "engine/entity/ComponentTypeRegistry.h"

#include <tinyxml.h>

namespace Tavrel
{
// All component types that files may name.
std::vector<const ComponentTypeDescriptor*> GetComponentTypes();

// The definition file of a component type, as its class declares it: properties, defaults, and the base definition.
TiXmlElement MakeComponentDefinition(const ComponentTypeDescriptor& type);
std::string ToText(const TiXmlElement& element);
}
