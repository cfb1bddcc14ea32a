/*
 * Implements what all entities have in common: name, enabled state, loading and the tracking of
 * animated properties. An entity is enabled only if its parent is too; it caches the parent's
 * state, and changes are passed down the tree through OnPropertyChanged and
 * RefreshInheritedEnabled. Rarely needed data is in the extras, which are allocated on first use.
 * For animation, ResetAnimatedProperties clears the overrides and PruneAnimatedProperties later
 * drops the properties that got no new one.
 */
#include "engine/entity/GameCoreEntity.h"

#include "engine/core/Format.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/entity/GameCoreEntityExtras.h"
#include "engine/entity/SceneRoot.h"

#include <algorithm>

namespace Tavrel::GameCore
{
namespace
{
// Classes that give no kinds of their own get these through their bases, so by default entities
// accept each other as children.
const RegisterComponentType<GameCoreEntity, void> registration("GameCoreEntity",
                                                               {.kinds = {"Entity"}, .childKinds = {"Entity"}});
}

Mutex& GetEntityLock()
{
    static Mutex& lock = *new Mutex;
    return lock;
}

GameCoreEntity::GameCoreEntity() : type(&ComponentTypeDescriptor::Of<GameCoreEntity>()) {}

GameCoreEntity::~GameCoreEntity()
{
    isDestroyed = true;
    // Children that are still referenced elsewhere outlive this entity and must not keep a pointer
    // to it.
    for (const SmartPtr<GameCoreEntity>& child : children)
        child->parent = nullptr;
}

void GameCoreEntity::OnLastReference()
{
    // Done while the object is still complete. In this class's destructor the members of derived
    // classes would already be gone.
    properties.UnlinkAll();
    RefCountedBase::OnLastReference();
}

GameCoreEntity::Extras& GameCoreEntity::GetExtras()
{
    if (!extras)
        extras = std::make_unique<Extras>();
    return *extras;
}

void GameCoreEntity::SetName(const AsciiString& newName)
{
    if (newName == GetName() || !isRenamable)
        return;
    const AsciiString oldName = GetName();
    name = newName;
    // A destroyed entity takes the new name but no longer reports it.
    if (!isDestroyed)
        OnNameChanged(oldName);
}

bool GameCoreEntity::IsEnabled() const { return isParentEnabled && enabled.GetValue(); }

void GameCoreEntity::SetEnabled(bool value) { enabled = value; }

bool GameCoreEntity::IsInScene() const { return IsKindOf<SceneRoot>() || (parent && parent->IsInScene()); }

UIPropertyMapEntryGeneric* GameCoreEntity::GetStandardProperty(int kind) { return kind == 1 ? &enabled : nullptr; }

void GameCoreEntity::Load(bool withChildren)
{
    if (isLoaded)
        return;
    RefreshInheritedEnabled();
    // Set before the callbacks, so that a call to Load from inside them returns at once.
    isLoaded = true;
    OnLoaded();
    OnLoadComplete();
    if (withChildren && !areChildrenLoaded)
    {
        // Children come after their parent's callbacks, so those that OnLoaded adds are loaded
        // here as well.
        for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->Load(true);
        areChildrenLoaded = true;
    }
}

void GameCoreEntity::UnloadDescendants()
{
    // Covers all levels below, but this entity itself stays loaded. OnRemovedFromTree runs while
    // isLoaded is still true.
    for (GameCoreEntity* entity = GetFirstChild(); entity; entity = entity->NextInSubtree(this))
        if (entity->isLoaded)
        {
            entity->OnRemovedFromTree(*this, AttachReason::Unloaded);
            entity->isLoaded = false;
        }
}

void GameCoreEntity::OnLoaded()
{
    RefreshInheritedEnabled();
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->RefreshInheritedEnabled();
}

void GameCoreEntity::RefreshInheritedEnabled()
{
    if (!parent)
        return;
    const bool before = IsEnabled();
    isParentEnabled = parent->IsEnabled();
    // Reports only a change of the combined state. If the parent gets disabled, an entity that is
    // itself disabled stays as it was, and the walk ends there because its children already know.
    if (IsEnabled() != before)
        OnPropertyChanged(enabled);
}

// Makes the next Load of an ancestor include this branch again.
void GameCoreEntity::RequireLoadingBelow()
{
    for (GameCoreEntity* entity = this; entity && entity->isLoaded && entity->areChildrenLoaded;
         entity = entity->parent)
        entity->areChildrenLoaded = false;
}

void GameCoreEntity::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    if (&property == &enabled)
        for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->RefreshInheritedEnabled();

    if (isLoaded)
    {
        // Only own properties are listed, and each one once, however often it changes.
        if (property.GetOwner() == this && property.HasFrameOverride())
        {
            auto& animated = GetExtras().animatedProperties;
            if (std::find(animated.begin(), animated.end(), &property) == animated.end())
                animated.push_back(&property);
        }
    }
    else if (&property == &enabled && IsEnabled() && parent)
        parent->RequireLoadingBelow();
}

// Leaves the list as it is, so that PruneAnimatedProperties can still report the properties whose
// animation has ended.
void GameCoreEntity::ResetAnimatedProperties()
{
    if (extras)
        for (UIPropertyMapEntryGeneric* property : extras->animatedProperties)
            property->ResetFrameOverride();
}

bool GameCoreEntity::PruneAnimatedProperties()
{
    if (!extras || extras->animatedProperties.empty())
        return false;
    // Collected first, because OnPropertyChanged can add to animatedProperties, which must not
    // happen during a loop over it.
    std::vector<UIPropertyMapEntryGeneric*> ended;
    for (UIPropertyMapEntryGeneric* property : extras->animatedProperties)
        if (!property->HasFrameOverride())
            ended.push_back(property);
    for (UIPropertyMapEntryGeneric* property : ended)
    {
        OnPropertyChanged(*property);
        // OnPropertyChanged may have led to a new override; the property then stays in the list.
        if (!property->HasFrameOverride())
        {
            std::erase(extras->animatedProperties, property);
            property->ForgetFrameOverride();
        }
    }
    // True while at least one property is still animated.
    return !extras->animatedProperties.empty();
}

AsciiString& GameCoreEntity::FindOrAddEvent(DefaultId event)
{
    auto& events = GetExtras().events;
    const auto found =
        std::find_if(events.begin(), events.end(), [&](const auto& known) { return known.name == event; });
    // An event that isn't known yet is added, so the caller can write to its text directly.
    return found == events.end() ? events.emplace_back(event).text : found->text;
}

void GameCoreEntity::SetHome(GameCoreEntity* newHome) { GetExtras().home = newHome; }

void GameCoreEntity::SetOnDestroyed(Delegate<void(GameCoreEntity&)> callback)
{
    GetExtras().onDestroyed = std::move(callback);
}

Json::Value GameCoreEntity::ToJson() const
{
    Json::Value json(Json::objectValue);
    json["id"] = GetName().CString();
    return json;
}

Json::Value GameCoreEntity::ToJsonWithType() const
{
    Json::Value json(Json::objectValue);
    json["type"] = GetTypeName().CString();
    // Kept in a member of its own, so that no key in it can clash with "type".
    json["body"] = ToJson();
    return json;
}
}
