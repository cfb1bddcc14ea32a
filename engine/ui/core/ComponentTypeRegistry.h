#pragma once

#include "engine/core/Mutex.h"
#include "engine/ui/core/ComponentTypeDescriptor.h"

#include <unordered_map>

namespace Tavrel
{
// All entity classes that files may name.
class ComponentTypeRegistry
{
public:
    static ComponentTypeRegistry& GetInstance();

    const ComponentTypeDescriptor* Find(ComponentTypeId name) const; // nothing when no class has that name
    const ComponentTypeDescriptor* Find(const AsciiString& name) const { return Find(ComponentTypeId(name)); }
    const std::vector<const ComponentTypeDescriptor*>& GetAll() const { return all; } // abstract ones too

    // The first class of a name keeps it.
    void Add(ComponentTypeDescriptor& type, const char* name, const ComponentTypeDescriptor* base,
             ComponentTypeDescriptor::Factory factory, const ComponentTraits& traits);

private:
    std::unordered_map<ComponentTypeId, const ComponentTypeDescriptor*> byName;
    std::vector<const ComponentTypeDescriptor*> all;
};
}
