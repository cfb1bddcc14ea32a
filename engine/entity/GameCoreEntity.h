#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/WeakPtr.h"
#include "engine/entity/ComponentTypeRegistry.h"
#include "engine/entity/Property.h"

#include <json/value.h>

namespace Tavrel
{
class BinaryReader;
class BinaryWriter;
class ComponentDeletion;
}

namespace Tavrel::GameCore
{
class EntityLink;

// Why an entity is added to a parent or removed from it.
enum class AttachReason : int
{
    Unspecified = 0,
    Created = 2,
    Unloaded = 3,
    Moved = 5,
    Cloned = 7,
    Destroyed = 8,
    ReturnedHome = 12,
    AsItIs = 13, // keeps the name even if a sibling has the same
    Synchronised = 14
};

// Base of all objects in the engine's tree: components, asset references, layers. An entity has a type that files can
// name, a name that is unique among its siblings, properties, and children, which it owns.
//
// Create entities with MakeEntity<T>() or by type name, and keep those without a parent in a SmartPtr. An entity that
// leaves its parent exists at least until the end of the frame. Main thread only, except for creation.
class GameCoreEntity : public RefCountedBase
{
    UIPropertyMap properties{*this}; // must be first, because all properties register here

public:
    GameCoreEntity();
    ~GameCoreEntity() override;

    // Type
    const ComponentTypeDescriptor& GetTypeDescriptor() const { return *type; }
    const AsciiString& GetTypeName() const { return type->GetName(); }
    bool IsKindOf(const ComponentTypeDescriptor& other) const { return type == &other || type->IsKindOf(other); }
    template <typename T>
    bool IsKindOf() const
    {
        return IsKindOf(ComponentTypeDescriptor::Of<T>());
    }

    // Name. Names and paths aren't case-sensitive.
    const AsciiString& GetName() const { return name.Get(); }
    ComponentId GetId() const { return name; }
    virtual void SetName(const AsciiString& newName);
    AsciiString MakeUniqueChildName(const AsciiString& wanted) const; // "Button" or "Button_1", "Button_2"...
    AsciiString GetFullPath() const;                                  // from the root, separated by dots

    // Properties
    Property<bool> enabled{this, "enabled", true}; // IsEnabled also depends on the ancestors
    Property<bool> isPickable{this, "isPickable", true};
    UIPropertyMap& GetPropertyMap() { return properties; }
    const UIPropertyMap& GetPropertyMap() const { return properties; }
    UIPropertyMapEntryGeneric* FindProperty(const AsciiString& property) const { return properties.Find(property); }
    template <typename T>
    UIPropertyMapEntry<T>* FindProperty(const AsciiString& property) const
    {
        return properties.Find<T>(property);
    }
    void ResetAnimatedProperties(); // shows the original values again
    bool PruneAnimatedProperties(); // call it once per frame: reports finished animations; false when none are left

    // State
    virtual bool IsEnabled() const; // includes all ancestors
    void SetEnabled(bool value);
    bool IsLoaded() const { return isLoaded; }
    bool IsDestroyed() const { return isDestroyed; }
    bool IsDeletable() const { return isDeletable; }
    void SetDeletable(bool value) { isDeletable = value; }
    bool IsRenamable() const { return isRenamable; }
    void SetRenamable(bool value) { isRenamable = value; }
    void SetCloneable(bool value) { isCloneable = value; }
    virtual bool IsInScene() const;                                   // has a SceneRoot above it
    virtual UIPropertyMapEntryGeneric* GetStandardProperty(int kind); // 1: enabled

    // Tree. Destroyed children are only included in GetChildren.
    GameCoreEntity* GetParent() const { return parent; }
    const std::vector<SmartPtr<GameCoreEntity>>& GetChildren() const { return children; }
    int GetLiveChildCount() const;
    GameCoreEntity* GetFirstChild() const { return FindLive(0); }
    GameCoreEntity* GetNextSibling() const { return parent ? parent->FindLive(position + 1) : nullptr; }
    GameCoreEntity* NextInSubtree(const GameCoreEntity* root) const; // visits parents before children; null at the end
    GameCoreEntity* NextSkippingChildren(const GameCoreEntity* root) const;
    bool HasSubtreeTypes(uint32_t flags) const { return (subtreeFlags & flags) == flags; } // may stay true for too long
    uint32_t GetChangeGeneration() const { return generation; } // changes whenever it or an ancestor is moved

    GameCoreEntity* FindChild(const AsciiString& childName) const;
    GameCoreEntity* FindDescendant(const AsciiString& childName) const; // returns the nearest one
    // "a.b": child b of child a; "^screen.button": starts at an ancestor; "@title": any descendant; "this", "parent".
    GameCoreEntity* FindByPath(std::string_view path) const;
    // Returns the child with that name, or creates it from the template or the type. Null if it exists with another
    // type.
    GameCoreEntity* GetOrCreateChild(const AsciiString& childName, const ComponentTypeDescriptor& childType,
                                     const GameCoreEntity* like = nullptr);

    // The child is removed from its old parent. If a sibling has the same name, the child is renamed.
    virtual void AddChild(SmartPtr<GameCoreEntity> child, AttachReason reason = AttachReason::Unspecified);
    virtual int InsertChild(SmartPtr<GameCoreEntity> child, int index, AttachReason reason = AttachReason::Unspecified);
    virtual void MoveChild(GameCoreEntity& child, int index); // -1: to the end
    virtual void RemoveFromParent(AttachReason reason = AttachReason::Unspecified);
    virtual void DestroyChildren();
    virtual bool CanBeChildOf(const GameCoreEntity& newParent) const;

    // Load calls OnLoaded once for each entity, parents first.
    void Load(bool withChildren);
    void UnloadDescendants();

    // Copies, and instances that are kept in sync with a prefab's entity
    virtual SmartPtr<GameCoreEntity> Clone() const; // includes its cloneable children; null if it isn't cloneable
    static SmartPtr<GameCoreEntity> Instantiate(const GameCoreEntity* source, const AsciiString& prefab = {});
    void SyncWithSource();
    void SetPrefabReference(const AsciiString& prefab); // empty: none
    bool HasPrefabReference() const;
    const EntityLink& GetSourceLink() const;   // the entity that this one was copied from
    const EntityLink& GetIdentityLink() const; // the entity's own place in a prefab
    void SetIdentityLink(const EntityLink& link);
    void ClearIdentityLinks();
    void ClearOverrideFlags();
    void SetExplicit(bool value) { isExplicit = value; }

    // Event scripts by name, as in descriptions
    AsciiString& FindOrAddEvent(DefaultId event);
    void SetHome(GameCoreEntity* newHome); // the entity moves there instead of being destroyed
    void SetOnDestroyed(Delegate<void(GameCoreEntity&)> callback);

    // Binary data that a description contains for this entity
    virtual void ReadData(BinaryReader&) {}
    virtual void WriteData(BinaryWriter&) const {}
    virtual Json::Value ToJson() const;
    Json::Value ToJsonWithType() const;

    // Notifications. Derived classes call the base class first.
    virtual void OnLoaded();
    virtual void OnLoadComplete() {} // right after OnLoaded
    virtual void OnPropertyChanged(UIPropertyMapEntryGeneric& property);

protected:
    virtual void OnNameChanged(const AsciiString&) {} // gets the old name
    virtual void OnChildAdded(GameCoreEntity&, AttachReason) {}
    virtual void OnChildRemoved(GameCoreEntity&, AttachReason) {}
    virtual void OnAddedToParent(GameCoreEntity&, AttachReason) {}
    virtual void OnRemovedFromTree(GameCoreEntity&, AttachReason) {} // gets the former parent or root
    virtual void PrepareChildForAttach(GameCoreEntity& child, AttachReason reason);
    void OnLastReference() override;

private:
    friend ComponentDeletion;
    template <typename T, typename... Arguments>
    friend SmartPtr<T> MakeEntity(Arguments&&... arguments);
    struct Extras; // only few entities have them

    GameCoreEntity* FindLive(size_t from) const;
    void FinishAttaching(GameCoreEntity& child, AttachReason reason);
    void NotifyRemoved(GameCoreEntity& formerParent, AttachReason reason);
    void Renumber(size_t from);
    void RefreshInheritedEnabled();
    void RequireLoadingBelow();
    void AddSubtreeFlags(uint32_t flags);
    void BumpChangeGeneration();
    bool ReturnHome();
    void CloneChildrenTo(GameCoreEntity& copy) const;
    void FollowSource(const GameCoreEntity& source);
    void RebuildChildrenFrom(const GameCoreEntity& source);
    Extras& GetExtras();

    ComponentId name;
    const ComponentTypeDescriptor* type;
    GameCoreEntity* parent = nullptr;
    std::vector<SmartPtr<GameCoreEntity>> children;
    std::unique_ptr<Extras> extras;
    uint32_t position = 0; // index among the parent's children
    uint32_t subtreeFlags = 0;
    uint32_t generation = 1;
    bool isParentEnabled : 1 = true;
    bool isLoaded : 1 = false;
    bool areChildrenLoaded : 1 = false;
    bool isDestroyed : 1 = false;
    bool isDeletable : 1 = true;
    bool isRenamable : 1 = true;
    bool isCloneable : 1 = true;
    bool isExplicit : 1 = true;
};

// Casts the entity to this class; null if it has another type.
template <typename T>
T* Cast(GameCoreEntity* entity)
{
    return entity && entity->IsKindOf<T>() ? static_cast<T*>(entity) : nullptr;
}
template <typename T>
const T* Cast(const GameCoreEntity* entity)
{
    return Cast<T>(const_cast<GameCoreEntity*>(entity));
}

// A weak pointer to an entity. Becomes null when the entity is destroyed.
template <typename T = GameCoreEntity>
class GameCoreEntityWeakPtr
{
public:
    GameCoreEntityWeakPtr() = default;
    GameCoreEntityWeakPtr(T* entity) : pointer(entity) {}

    T* Get() const
    {
        const SmartPtr<T> entity = pointer.Lock();
        return entity && !entity->IsDestroyed() ? entity.Get() : nullptr;
    }
    T& operator*() const { return *Get(); }
    T* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    WeakPtr<T> pointer;
};

// Locked while entities are created and destroyed.
Mutex& GetEntityLock();

template <typename T, typename... Arguments>
SmartPtr<T> MakeEntity(Arguments&&... arguments)
{
    const MutexLock guard(GetEntityLock());
    static UIPropertyMapPrototype& prototype = *new UIPropertyMapPrototype;
    UIPropertyMap::SetNextPrototype(&prototype);
    const SmartPtr<T> entity(new T(std::forward<Arguments>(arguments)...));
    entity->properties.FinishDeclaring();
    entity->type = &ComponentTypeDescriptor::Of<T>();
    return entity;
}
}

namespace Tavrel
{
// Registers an entity class by name. Add one line to its source file, in an unnamed namespace:
//
//     const RegisterComponentType<ComponentSound, Component> registration("ComponentSound");
template <typename T, typename Base>
struct RegisterComponentType
{
    explicit RegisterComponentType(const char* name, const ComponentTraits& traits = {})
    {
        ComponentTypeDescriptor::Factory factory = nullptr;
        if constexpr (!std::is_abstract_v<T>)
            factory = []() -> SmartPtr<GameCore::GameCoreEntity> { return GameCore::MakeEntity<T>(); };
        const ComponentTypeDescriptor* base = nullptr;
        if constexpr (!std::is_void_v<Base>)
            base = &ComponentTypeDescriptor::Of<Base>();
        ComponentTypeRegistry::GetInstance().Add(ComponentTypeDescriptor::Of<T>(), name, base, factory, traits);
    }
};
}
