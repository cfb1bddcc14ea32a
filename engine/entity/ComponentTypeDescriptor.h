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

// Whether all instances of a type take part in a pass over the tree.
enum class TakesPart : int
{
    No = 0,
    Yes = 1,
    LikeBase = 3
};

// What an entity class declares when it registers.
struct ComponentTraits
{
    TakesPart isUpdated = TakesPart::Yes;
    TakesPart isDrawn = TakesPart::Yes;
    // The kinds that it belongs to, and those that its children must belong to. Like the base class's when not given;
    // {""} for none.
    std::initializer_list<const char*> kinds = {};
    std::initializer_list<const char*> childKinds = {};
    uint32_t flags = 1; // a bit that it and all derived types carry; 2 stands for what can be seen
};

// The identity of an entity class, in place of the language's type information: name, base class, factory. There is
// one for each class from the program's first moment on, so that static initialisers may use them in any order.
class ComponentTypeDescriptor
{
public:
    using Factory = SmartPtr<GameCore::GameCoreEntity> (*)();

    constexpr explicit ComponentTypeDescriptor(TypeId identity) : identity(identity) {}
    ComponentTypeDescriptor(const ComponentTypeDescriptor&) = delete;
    ComponentTypeDescriptor& operator=(const ComponentTypeDescriptor&) = delete;

    template <typename T>
    static ComponentTypeDescriptor& Of()
    {
        return Instance<T>;
    }

    const AsciiString& GetName() const { return name.Get(); } // empty until the class has registered
    ComponentTypeId GetId() const { return name; }
    const ComponentTypeDescriptor* GetBase() const { return base; }

    bool IsKindOf(const ComponentTypeDescriptor& other) const // this class or one derived from it
    {
        const uint32_t position = other.GetDepth() - 1;
        return position < GetDepth() && ancestors[position] == other.identity;
    }
    uint32_t GetCombinedFlags() const { return GetDepth(), combinedFlags; } // with those of all base classes

    bool IsAbstract() const { return !factory; }
    SmartPtr<GameCore::GameCoreEntity> CreateInstance() const; // nothing for an abstract type

    bool WantsUpdate() const { return Resolve(&ComponentTypeDescriptor::isUpdated); }
    bool WantsDraw() const { return Resolve(&ComponentTypeDescriptor::isDrawn); }
    bool IsOfKind(DefaultId kind) const;
    bool AcceptsChildrenOf(const ComponentTypeDescriptor& child) const; // by their kinds

private:
    friend class ComponentTypeRegistry;
    static constexpr uint32_t MaxDepth = 40;

    template <typename T>
    static inline constinit ComponentTypeDescriptor Instance{TypeInfo<T>::Id()};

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
    const std::vector<DefaultId>* kinds = nullptr; // none: like the base
    const std::vector<DefaultId>* childKinds = nullptr;

    mutable std::atomic<uint32_t> depth = 0; // entries in ancestors; 0 until first used
    mutable uint32_t combinedFlags = 0;
    mutable TypeId ancestors[MaxDepth] = {}; // from the root class to this one
};
}
