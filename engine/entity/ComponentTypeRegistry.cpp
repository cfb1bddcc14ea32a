/*
 * Stores what entity classes give when they register, and answers questions about them by
 * following their base pointers. Add copies the traits as given and looks at no other class, so a
 * class can register before its base. The first query that needs the depth flattens the chain of
 * bases into ancestors and combinedFlags and keeps the result. A class and all its bases must
 * therefore be registered before the first such query.
 */
#include "engine/entity/ComponentTypeRegistry.h"

#include "engine/entity/GameCoreEntity.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Descriptors and their data are never destroyed.
const std::vector<DefaultId>* MakeKinds(std::initializer_list<const char*> names)
{
    // Null lets FindKinds go on to the base class, while {""} gives an empty list that ends the
    // search there.
    if (names.size() == 0)
        return nullptr;
    auto* kinds = new std::vector<DefaultId>;
    for (const char* name : names)
        if (*name)
            kinds->emplace_back(name);
    return kinds;
}

// The value from the nearest class that sets one.
template <typename Member>
const std::vector<DefaultId>& FindKinds(const ComponentTypeDescriptor* type, Member kindsOf)
{
    static const std::vector<DefaultId> none;
    for (; type; type = type->GetBase())
        if (const std::vector<DefaultId>* kinds = kindsOf(*type))
            return *kinds;
    return none;
}
}

// Lists the chain from the root down, so that IsKindOf needs just one comparison. With C derived
// from B and B from A, C's ancestors are A, B, C and B's depth is 2, so C.IsKindOf(B) looks at
// ancestors[1].
uint32_t ComponentTypeDescriptor::ResolveAncestry() const
{
    static Mutex& lock = *new Mutex;
    const MutexLock guard(lock);
    std::vector<const ComponentTypeDescriptor*> chain;
    for (const ComponentTypeDescriptor* type = this; type; type = type->base)
        chain.push_back(type);

    uint32_t allFlags = 0;
    uint32_t count = 0;
    for (auto type = chain.rbegin(); type != chain.rend(); ++type)
    {
        allFlags |= (*type)->flags;
        if (count < MaxDepth)
            ancestors[count++] = (*type)->identity;
    }
    combinedFlags = allFlags;
    // Comes last: a thread that reads a depth other than 0 then also sees the ancestors and flags
    // written before it.
    depth.store(count, std::memory_order_release);
    return count;
}

// The nearest class that doesn't say LikeBase decides. If there is none up to the root, the answer
// is no.
bool ComponentTypeDescriptor::Resolve(TakesPart ComponentTypeDescriptor::*flag) const
{
    const ComponentTypeDescriptor* type = this;
    while (type && type->*flag == TakesPart::LikeBase)
        type = type->base;
    return type && type->*flag == TakesPart::Yes;
}

bool ComponentTypeDescriptor::IsOfKind(DefaultId kind) const
{
    const auto& own = FindKinds(this, [](const ComponentTypeDescriptor& type) { return type.kinds; });
    return std::find(own.begin(), own.end(), kind) != own.end();
}

bool ComponentTypeDescriptor::AcceptsChildrenOf(const ComponentTypeDescriptor& child) const
{
    const auto& accepted = FindKinds(this, [](const ComponentTypeDescriptor& type) { return type.childKinds; });
    // One common kind is enough. An empty list accepts no children.
    return std::any_of(accepted.begin(), accepted.end(), [&](DefaultId kind) { return child.IsOfKind(kind); });
}

SmartPtr<GameCore::GameCoreEntity> ComponentTypeDescriptor::CreateInstance() const
{
    return factory ? factory() : nullptr;
}

ComponentTypeRegistry& ComponentTypeRegistry::GetInstance()
{
    static ComponentTypeRegistry& registry = *new ComponentTypeRegistry;
    return registry;
}

const ComponentTypeDescriptor* ComponentTypeRegistry::Find(ComponentTypeId name) const
{
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

SmartPtr<GameCore::GameCoreEntity> ComponentTypeRegistry::Create(const ComponentTypeDescriptor& type) const
{
    // makeComponent is tested first because componentType is null until SetComponentMaker has set
    // both.
    return makeComponent && type.IsKindOf(*componentType) ? makeComponent(type) : type.CreateInstance();
}

void ComponentTypeRegistry::SetComponentMaker(const ComponentTypeDescriptor& component, ComponentMaker maker)
{
    componentType = &component;
    makeComponent = maker;
}

void ComponentTypeRegistry::Add(ComponentTypeDescriptor& type, const char* name, const ComponentTypeDescriptor* base,
                                ComponentTypeDescriptor::Factory factory, const ComponentTraits& traits)
{
    type.name = ComponentTypeId(name);
    type.base = base;
    type.factory = factory;
    type.isUpdated = traits.isUpdated;
    type.isDrawn = traits.isDrawn;
    type.flags = traits.flags;
    type.kinds = MakeKinds(traits.kinds);
    type.childKinds = MakeKinds(traits.childKinds);
    // The descriptor is filled in even if the name is taken, but then Find and GetAll don't return
    // it.
    if (byName.emplace(type.name, &type).second)
        all.push_back(&type);
}
}
