#include "engine/core/Format.h"
#include "engine/core/Path.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/entity/ComponentTypeRegistry.h"
#include "engine/entity/GameCoreEntityExtras.h"

#include <algorithm>
#include <charconv>

namespace Tavrel::GameCore
{
// Walking

GameCoreEntity* GameCoreEntity::FindLive(size_t from) const
{
    for (size_t i = from; i < children.size(); ++i)
        if (!children[i]->isDestroyed)
            return children[i].Get();
    return nullptr;
}

int GameCoreEntity::GetLiveChildCount() const
{
    return int(std::count_if(children.begin(), children.end(), [](const auto& child) { return !child->isDestroyed; }));
}

GameCoreEntity* GameCoreEntity::NextInSubtree(const GameCoreEntity* root) const
{
    GameCoreEntity* child = GetFirstChild();
    return child ? child : NextSkippingChildren(root);
}

GameCoreEntity* GameCoreEntity::NextSkippingChildren(const GameCoreEntity* root) const
{
    for (const GameCoreEntity* entity = this; entity && entity != root; entity = entity->parent)
        if (GameCoreEntity* sibling = entity->GetNextSibling())
            return sibling;
    return nullptr;
}

// Finding

GameCoreEntity* GameCoreEntity::FindChild(const AsciiString& childName) const
{
    if (childName.IsEmpty())
        return nullptr;
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (child->name.EqualsNoCase(childName))
            return child;
    return nullptr;
}

GameCoreEntity* GameCoreEntity::FindDescendant(const AsciiString& childName) const
{
    if (GameCoreEntity* child = FindChild(childName))
        return child;
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (GameCoreEntity* found = child->FindDescendant(childName))
            return found;
    return nullptr;
}

GameCoreEntity* GameCoreEntity::FindByPath(std::string_view path) const
{
    constexpr std::string_view Separators = ".^@";
    if (path.empty())
        return nullptr;

    auto* entity = const_cast<GameCoreEntity*>(this);
    while (entity && !path.empty())
    {
        const char how = Separators.find(path[0]) == Separators.npos ? '.' : path[0];
        path.remove_prefix(Separators.find(path[0]) != Separators.npos);
        const AsciiString segment(path.substr(0, path.find_first_of(Separators)));
        path.remove_prefix(segment.GetLength());

        if (how == '^')
            entity = entity->parent;
        if (!entity || segment.IsEmpty() || Tavrel::EqualsNoCase(segment, "this"))
            continue;
        if (Tavrel::EqualsNoCase(segment, "parent"))
            entity = entity->parent;
        else if (how == '^')
            while (entity && !entity->name.EqualsNoCase(segment))
                entity = entity->parent;
        else
            entity = how == '@' ? entity->FindDescendant(segment) : entity->FindChild(segment);
    }
    return entity;
}

AsciiString GameCoreEntity::MakeUniqueChildName(const AsciiString& wanted) const
{
    if (!FindChild(wanted))
        return wanted;

    std::string_view base = wanted;
    const size_t line = base.rfind('_');
    const std::string_view number = line == base.npos ? "" : base.substr(line + 1);
    if (!number.empty() && number.find_first_not_of("0123456789") == number.npos)
        base = base.substr(0, line);

    std::vector<bool> isTaken(children.size() + 1); // larger numbers don't matter
    for (const SmartPtr<GameCoreEntity>& child : children)
    {
        std::string_view rest = child->name.Get();
        if (child->isDestroyed || !Tavrel::EqualsNoCase(rest.substr(0, base.size()), base))
            continue;
        rest.remove_prefix(base.size());
        size_t taken = 0;
        if (rest.starts_with('_') && !rest.starts_with("_0") &&
            std::from_chars(rest.data() + 1, rest.data() + rest.size(), taken).ptr == rest.data() + rest.size() &&
            taken > 0 && taken <= isTaken.size())
            isTaken[taken - 1] = true;
    }
    const auto free = std::find(isTaken.begin(), isTaken.end(), false);
    return Format("{0}_{1}", base, free - isTaken.begin() + 1);
}

AsciiString GameCoreEntity::GetFullPath() const
{
    return parent ? parent->GetFullPath().AppendChar('.').Append(GetName()) : GetName();
}

GameCoreEntity* GameCoreEntity::GetOrCreateChild(const AsciiString& childName, const ComponentTypeDescriptor& childType,
                                                 const GameCoreEntity* like)
{
    if (GameCoreEntity* child = FindChild(childName))
        return child->IsKindOf(childType) ? child : nullptr;
    if (like && !like->IsKindOf(childType))
        return nullptr;

    const SmartPtr<GameCoreEntity> child =
        like ? like->Clone() : ComponentTypeRegistry::GetInstance().Create(childType);
    if (!child)
        return nullptr;
    child->SetRenamable(true);
    child->SetName(childName);
    AddChild(child, AttachReason::Created);
    return child->parent == this ? child.Get() : nullptr;
}

// Changing the tree

bool GameCoreEntity::CanBeChildOf(const GameCoreEntity&) const { return true; }

void GameCoreEntity::PrepareChildForAttach(GameCoreEntity& child, AttachReason reason)
{
    if (reason == AttachReason::AsItIs)
        return;
    child.RemoveFromParent(reason == AttachReason::Unspecified ? AttachReason::Moved : reason);
    child.SetName(MakeUniqueChildName(child.GetName().IsEmpty() ? child.GetTypeName() : child.GetName()));
}

void GameCoreEntity::AddChild(SmartPtr<GameCoreEntity> child, AttachReason reason)
{
    GameCoreEntity::InsertChild(std::move(child), int(children.size()), reason);
}

int GameCoreEntity::InsertChild(SmartPtr<GameCoreEntity> child, int index, AttachReason reason)
{
    const auto isAncestor = [&]
    {
        const GameCoreEntity* ancestor = this;
        while (ancestor && ancestor != child.Get())
            ancestor = ancestor->parent;
        return ancestor != nullptr;
    };
    if (!child || child->isDestroyed || !child->CanBeChildOf(*this) || isAncestor())
        return -1;
    PrepareChildForAttach(*child, reason);
    if (child->parent || isAncestor()) // a listener has moved one of them
        return -1;
    const size_t at = std::min(size_t(std::max(index, 0)), children.size());
    children.insert(children.begin() + ptrdiff_t(at), child);
    child->parent = this;
    Renumber(at);
    FinishAttaching(*child, reason);
    return int(at);
}

void GameCoreEntity::FinishAttaching(GameCoreEntity& child, AttachReason reason)
{
    child.RefreshInheritedEnabled();
    if (const EntityLink& own = GetIdentityLink(); !own.IsEmpty())
        child.SetIdentityLink(own.GetChild(child.GetName()));
    OnChildAdded(child, reason);
    child.OnAddedToParent(*this, reason);
    if (!child.isLoaded)
        RequireLoadingBelow();
    child.BumpChangeGeneration();
    AddSubtreeFlags(child.type->GetCombinedFlags() | child.subtreeFlags);
}

void GameCoreEntity::MoveChild(GameCoreEntity& child, int index)
{
    const int last = int(children.size()) - 1;
    const int to = index == -1 ? last : index;
    const int from = int(child.position);
    if (child.parent != this || child.isDestroyed || to < 0 || to > last || to == from)
        return;
    const auto first = children.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    Renumber(size_t(std::min(from, to)));
}

void GameCoreEntity::RemoveFromParent(AttachReason reason)
{
    if (!parent)
        return;
    const SmartPtr<GameCoreEntity> self(this);
    GameCoreEntity& formerParent = *parent;

    if (extras)
        extras->identity.Clear();
    formerParent.OnChildRemoved(*this, reason);
    NotifyRemoved(formerParent, reason);
    BumpChangeGeneration();

    if (parent != &formerParent) // a listener has already moved it
        return;
    parent = nullptr;
    auto& siblings = formerParent.children; // empty if the parent is being destroyed
    if (position < siblings.size() && siblings[position] == this)
    {
        siblings.erase(siblings.begin() + ptrdiff_t(position));
        formerParent.Renumber(position);
    }
    if (!isDestroyed)
        ComponentDeletion::QueueForUnload(self);
}

void GameCoreEntity::NotifyRemoved(GameCoreEntity& formerParent, AttachReason reason)
{
    for (GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->NotifyRemoved(formerParent, reason);
    OnRemovedFromTree(formerParent, reason);
}

void GameCoreEntity::DestroyChildren()
{
    const std::vector<SmartPtr<GameCoreEntity>> all = children;
    for (const SmartPtr<GameCoreEntity>& child : all)
        ComponentDeletion::DeleteNow(child.Get());
}

void GameCoreEntity::Renumber(size_t from)
{
    for (size_t i = from; i < children.size(); ++i)
        children[i]->position = uint32_t(i);
}

void GameCoreEntity::AddSubtreeFlags(uint32_t flags)
{
    for (GameCoreEntity* entity = this; entity && (entity->subtreeFlags & flags) != flags; entity = entity->parent)
        entity->subtreeFlags |= flags;
}

void GameCoreEntity::BumpChangeGeneration()
{
    if (++generation == 0)
        generation = 1;
    for (const SmartPtr<GameCoreEntity>& child : children)
        child->BumpChangeGeneration();
}

bool GameCoreEntity::ReturnHome()
{
    GameCoreEntity* home = extras && !isDestroyed ? extras->home.Get() : nullptr;
    if (!home)
        return false;
    home->AddChild(this, AttachReason::ReturnedHome);
    extras->home = {};
    for (GameCoreEntity* entity = home->GetFirstChild(); entity; entity = entity->NextInSubtree(home))
        entity->properties.RestoreLoadedValues();
    return true;
}
}
