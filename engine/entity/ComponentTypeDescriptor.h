#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/core/TypeInfo.h"
#include "engine/entity/IDString.h"

#include <atomic>
#include <initializer_list>
#include <memory>
#include <vector>

namespace Tavrel
{
namespace GameCore
{
class GameCoreEntity;
}

// Whether all instances of a type take part when code walks over the tree.
enum class TakesPart : int
{
    No = 0,
    Yes = 1,
    LikeBase = 3
};

// The properties of an entity class, given when it registers.
struct ComponentTraits
{
    TakesPart isUpdated = TakesPart::Yes;
    TakesPart isDrawn = TakesPart::Yes;
    // The kinds that the class belongs to, and those that its children must belong to. If not given, they are the base
    // class's; {""} means none.
    std::initializer_list<const char*> kinds = {};
    std::initializer_list<const char*> childKinds = {};
    uint32_t flags = 1; // bits that all derived types inherit; 2 means visible
};

// Identifies an entity class and replaces the compiler's type information: name, base class, factory. Descriptors exist
// before any static initialiser runs, so these can use them in any order.
class ComponentTypeDescriptor
{
public:
    using Factory = SmartPtr<GameCore::GameCoreEntity> (*)();

    constexpr explicit ComponentTypeDescriptor(TypeId identity) : identity(identity) {}
    ComponentTypeDescriptor(const ComponentTypeDescriptor&) = delete;
    ComponentTypeDescriptor& operator=(const ComponentTypeDescriptor&) = delete;

    template <typename T>
    static ComponentTypeDescriptor& Of();

    const AsciiString& GetName() const { return name.Get(); } // empty until the class is registered
    ComponentTypeId GetId() const { return name; }
    const ComponentTypeDescriptor* GetBase() const { return base; }

    bool IsKindOf(const ComponentTypeDescriptor& other) const // true for this class and derived ones
    {
        const uint32_t position = other.GetDepth() - 1;
        return position < GetDepth() && ancestors[position] == other.identity;
    }
    uint32_t GetCombinedFlags() const { return GetDepth(), combinedFlags; } // includes those of all base classes

    bool IsAbstract() const { return !factory; }
    SmartPtr<GameCore::GameCoreEntity> CreateInstance() const; // null for abstract types

    bool WantsUpdate() const { return Resolve(&ComponentTypeDescriptor::isUpdated); }
    bool WantsDraw() const { return Resolve(&ComponentTypeDescriptor::isDrawn); }
    bool IsOfKind(DefaultId kind) const;
    bool AcceptsChildrenOf(const ComponentTypeDescriptor& child) const; // compares their kinds

private:
    friend class ComponentTypeRegistry;
    static constexpr uint32_t MaxDepth = 40;

    uint32_t GetDepth() const
    {
        const uint32_t known = depth.load(std::memory_order_acquire);
        return known ? known : ResolveAncestry();
    }
    uint32_t ResolveAncestry() const;
    bool Resolve(TakesPart ComponentTypeDescriptor::*flag) const;

    TypeId identity;
    ComponentTypeId name;
    const ComponentTypeDescriptor* base = nullptr;
    Factory factory = nullptr;
    TakesPart isUpdated = TakesPart::Yes;
    TakesPart isDrawn = TakesPart::Yes;
    uint32_t flags = 1;
    const std::vector<DefaultId>* kinds = nullptr; // null: the same as the base class
    const std::vector<DefaultId>* childKinds = nullptr;

    mutable std::atomic<uint32_t> depth = 0; // number of entries in ancestors; 0 until it is first used
    mutable uint32_t combinedFlags = 0;
    mutable TypeId ancestors[MaxDepth] = {}; // from the root class down to this one
};

template <typename T>
inline constinit ComponentTypeDescriptor DescriptorOf{TypeInfo<T>::Id()};

template <typename T>
ComponentTypeDescriptor& ComponentTypeDescriptor::Of()
{
    return DescriptorOf<T>;
}
}
