#pragma once

#include "engine/entity/ComponentTypeRegistry.h"

#include <tinyxml.h>

namespace Tavrel
{
// All component types that can be used in files.
std::vector<const ComponentTypeDescriptor*> GetComponentTypes();

// Creates the definition file of a component type from its class: properties, defaults and the base definition.
TiXmlElement MakeComponentDefinition(const ComponentTypeDescriptor& type);
std::string ToText(const TiXmlElement& element);
}
