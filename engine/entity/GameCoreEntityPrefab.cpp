#include "engine/entity/ComponentDeletion.h"
#include "engine/entity/GameCoreEntityExtras.h"

#include <algorithm>

namespace Tavrel::GameCore
{
namespace
{
const EntityLink NoLink;

// Prevents endless recursion if a prefab contains itself.
constexpr int DeepestNesting = 32;
thread_local int nesting = 0;

bool HaveSameChildren(const GameCoreEntity& a, const GameCoreEntity& b)
{
    const GameCoreEntity* childOfA = a.GetFirstChild();
    const GameCoreEntity* childOfB = b.GetFirstChild();
    while (childOfA && childOfB && childOfA->GetId().EqualsNoCase(childOfB->GetId()))
    {
        childOfA = childOfA->GetNextSibling();
        childOfB = childOfB->GetNextSibling();
    }
    return !childOfA && !childOfB;
}

using Children = std::vector<SmartPtr<GameCoreEntity>>;

// Where to insert a child: after the nearest of its former predecessors, or else before the nearest successor.
Children::iterator FindPlaceBesideNeighbours(const Children& before, size_t position, Children& after)
{
    for (size_t previous = position; previous-- > 0;)
        if (const auto found = std::find(after.begin(), after.end(), before[previous]); found != after.end())
            return found + 1;
    for (size_t next = position + 1; next < before.size(); ++next)
        if (const auto found = std::find(after.begin(), after.end(), before[next]); found != after.end())
            return found;
    return after.end();
}
}

// Copies

SmartPtr<GameCoreEntity> GameCoreEntity::Clone() const
{
    if (isDestroyed || !isCloneable)
        return nullptr;
    SmartPtr<GameCoreEntity> copy = type->CreateInstance();
    if (!copy)
        return nullptr;
    copy->name = name;
    copy->isExplicit = isExplicit;
    copy->properties.CopyFrom(properties);
    if (extras)
    {
        Extras& copied = copy->GetExtras();
        copied.source = extras->source;
        copied.identity = extras->identity;
        copied.prefab = extras->prefab;
        for (const EntityEvent& event : extras->events)
            copy->FindOrAddEvent(event.name) = event.text;
    }
    CloneChildrenTo(*copy);
    return copy;
}

void GameCoreEntity::CloneChildrenTo(GameCoreEntity& copy) const
{
    const ComponentDeletion::Deferral deferral; // listeners may destroy what is being copied
    for (const GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
    {
        if (!child->isCloneable)
            continue;
        // If the class creates this part itself, the part takes over the copied contents.
        if (GameCoreEntity* part = copy.FindChild(child->GetName()))
        {
            part->properties.CopyFrom(child->properties);
            child->CloneChildrenTo(*part);
        }
        else
            copy.AddChild(child->Clone(), AttachReason::Cloned);
    }
}

// Instances of prefabs

SmartPtr<GameCoreEntity> GameCoreEntity::Instantiate(const GameCoreEntity* source, const AsciiString& prefab)
{
    if (!source || source->GetIdentityLink().IsEmpty() || nesting >= DeepestNesting)
        return nullptr;
    SmartPtr<GameCoreEntity> instance = source->Clone();
    if (!instance)
        return nullptr;

    for (GameCoreEntity* entity = instance.Get(); entity; entity = entity->NextInSubtree(instance.Get()))
    {
        entity->isExplicit = false;
        entity->ClearOverrideFlags();
        if (entity->extras)
        {
            entity->extras->source.Clear();
            entity->extras->identity.Clear();
            entity->extras->prefab.Clear();
        }
    }
    instance->isExplicit = true;
    instance->GetExtras().prefab = prefab;
    instance->GetExtras().source = source->GetIdentityLink();

    // The copy has the source's properties, so it usually only needs the links.
    const auto follow = [](const auto& followBelow, GameCoreEntity& copy, const GameCoreEntity& original) -> void
    {
        if (!HaveSameChildren(copy, original))
            return copy.SyncWithSource();
        const GameCoreEntity* theirs = original.GetFirstChild();
        for (GameCoreEntity* child = copy.GetFirstChild(); child; child = child->GetNextSibling())
        {
            child->FollowSource(*theirs);
            followBelow(followBelow, *child, *theirs);
            theirs = theirs->GetNextSibling();
        }
    };
    ++nesting;
    follow(follow, *instance, *source);
    --nesting;
    return instance;
}

void GameCoreEntity::SyncWithSource()
{
    const GameCoreEntity* source = GetSourceLink().Resolve();
    if (!source)
        return;

    for (size_t i = 0; i < source->properties.GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& theirs = source->properties[i];
        UIPropertyMapEntryGeneric* ours = properties.Find(theirs.GetName());
        if (ours && !ours->IsSetFromDescription())
            ours->CopyFrom(theirs);
    }

    if (HaveSameChildren(*this, *source))
    {
        const GameCoreEntity* theirs = source->GetFirstChild();
        for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        {
            if (!child->isExplicit)
                child->FollowSource(*theirs);
            theirs = theirs->GetNextSibling();
        }
    }
    else
        RebuildChildrenFrom(*source);
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->SyncWithSource();
}

void GameCoreEntity::FollowSource(const GameCoreEntity& source)
{
    GetExtras().source = source.GetIdentityLink();
    GetExtras().identity.Clear();
}

// Takes the source's children in their order. Children that were added here stay next to their old neighbours.
void GameCoreEntity::RebuildChildrenFrom(const GameCoreEntity& source)
{
    Children before;
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        before.emplace_back(child);

    Children after;
    for (const GameCoreEntity* theirs = source.GetFirstChild(); theirs; theirs = theirs->GetNextSibling())
    {
        SmartPtr<GameCoreEntity> child = FindChild(theirs->GetName());
        if (!child && (child = Instantiate(theirs)))
            child->isExplicit = false;
        if (!child)
            continue;
        if (!child->isExplicit)
            child->FollowSource(*theirs);
        after.push_back(child);
    }

    Children dropped;
    for (size_t i = 0; i < before.size(); ++i)
    {
        if (std::find(after.begin(), after.end(), before[i]) != after.end())
            continue;
        if (before[i]->isExplicit)
            after.insert(FindPlaceBesideNeighbours(before, i, after), before[i]);
        else
            dropped.push_back(before[i]);
    }

    for (const SmartPtr<GameCoreEntity>& child : before)
        child->RemoveFromParent(AttachReason::Synchronised);
    for (const SmartPtr<GameCoreEntity>& child : after)
        AddChild(child, AttachReason::Synchronised);
    for (const SmartPtr<GameCoreEntity>& child : dropped)
        ComponentDeletion::DeleteNow(child.Get());
}

// Links

void GameCoreEntity::SetPrefabReference(const AsciiString& prefab)
{
    if (prefab.IsEmpty() && !extras)
        return;
    GetExtras().prefab = prefab;
    GetExtras().source.Set(prefab, {});
}

bool GameCoreEntity::HasPrefabReference() const { return extras && !extras->prefab.IsEmpty(); }

const EntityLink& GameCoreEntity::GetSourceLink() const { return extras ? extras->source : NoLink; }

const EntityLink& GameCoreEntity::GetIdentityLink() const { return extras ? extras->identity : NoLink; }

void GameCoreEntity::SetIdentityLink(const EntityLink& link)
{
    if (link.IsEmpty())
    {
        ClearIdentityLinks();
        return;
    }
    EntityLink& own = GetExtras().identity;
    own = link;
    own.SetEntity(this);
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->SetIdentityLink(own.GetChild(child->GetName()));
}

void GameCoreEntity::ClearIdentityLinks()
{
    for (GameCoreEntity* entity = this; entity; entity = entity->NextInSubtree(this))
        if (entity->extras)
            entity->extras->identity.Clear();
}

void GameCoreEntity::ClearOverrideFlags()
{
    for (size_t i = 0; i < properties.GetCount(); ++i)
        properties[i].SetSetFromDescription(false);
}
}
