#pragma once

#include "engine/core/Mutex.h"
#include "engine/entity/ComponentTypeDescriptor.h"

#include <unordered_map>

namespace Tavrel
{
// All entity classes that can be used in files.
class ComponentTypeRegistry
{
public:
    static ComponentTypeRegistry& GetInstance();

    const ComponentTypeDescriptor* Find(ComponentTypeId name) const; // null if unknown
    const ComponentTypeDescriptor* Find(const AsciiString& name) const { return Find(ComponentTypeId(name)); }
    const std::vector<const ComponentTypeDescriptor*>& GetAll() const { return all; } // includes abstract ones

    // Creates an entity of that class. Components also get what their type's definition file contains.
    SmartPtr<GameCore::GameCoreEntity> Create(const ComponentTypeDescriptor& type) const;
    using ComponentMaker = SmartPtr<GameCore::GameCoreEntity> (*)(const ComponentTypeDescriptor& type);
    void SetComponentMaker(const ComponentTypeDescriptor& component, ComponentMaker maker);

    // If a name is registered twice, the first class keeps it.
    void Add(ComponentTypeDescriptor& type, const char* name, const ComponentTypeDescriptor* base,
             ComponentTypeDescriptor::Factory factory, const ComponentTraits& traits);

private:
    std::unordered_map<ComponentTypeId, const ComponentTypeDescriptor*> byName;
    std::vector<const ComponentTypeDescriptor*> all;
    const ComponentTypeDescriptor* componentType = nullptr;
    ComponentMaker makeComponent = nullptr;
};
}
