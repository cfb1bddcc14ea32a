#pragma once

#include "engine/core/Mutex.h"
#include "engine/entity/ComponentTypeDescriptor.h"

#include <unordered_map>

namespace Tavrel
{
// All entity classes that files may name.
class ComponentTypeRegistry
{
public:
    static ComponentTypeRegistry& GetInstance();

    const ComponentTypeDescriptor* Find(ComponentTypeId name) const; // null if no class has that name
    const ComponentTypeDescriptor* Find(const AsciiString& name) const { return Find(ComponentTypeId(name)); }
    const std::vector<const ComponentTypeDescriptor*>& GetAll() const { return all; } // abstract ones too

    // An entity of that class. The interface makes components, with what their type's definition gives them.
    SmartPtr<GameCore::GameCoreEntity> Create(const ComponentTypeDescriptor& type) const;
    using ComponentMaker = SmartPtr<GameCore::GameCoreEntity> (*)(const ComponentTypeDescriptor& type);
    void SetComponentMaker(const ComponentTypeDescriptor& component, ComponentMaker maker);

    // The first class of a name keeps it.
    void Add(ComponentTypeDescriptor& type, const char* name, const ComponentTypeDescriptor* base,
             ComponentTypeDescriptor::Factory factory, const ComponentTraits& traits);

private:
    std::unordered_map<ComponentTypeId, const ComponentTypeDescriptor*> byName;
    std::vector<const ComponentTypeDescriptor*> all;
    const ComponentTypeDescriptor* componentType = nullptr;
    ComponentMaker makeComponent = nullptr;
};
}
