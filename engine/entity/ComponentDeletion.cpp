/*
 * Deletes and unloads entities, at once or from queues. DeleteNow queues the entity while deletion
 * is deferred; otherwise the entity returns home or, if it can't, is destroyed with its
 * descendants. The flush methods work through the queues, and FlushDeletions does nothing while
 * deletion is still deferred.
 */
#include "engine/entity/ComponentDeletion.h"

#include "engine/core/Format.h"
#include "engine/entity/GameCoreEntityExtras.h"

namespace Tavrel
{
namespace
{
using GameCore::AttachReason;
using GameCore::GameCoreEntity;

using Queue = std::vector<SmartPtr<GameCoreEntity>>;

Queue& GetDeletions()
{
    // Never freed, so no queued entity is released while the program's statics are destroyed.
    static Queue& queue = *new Queue;
    return queue;
}

Queue& GetUnloads()
{
    static Queue& queue = *new Queue;
    return queue;
}
}

void ComponentDeletion::DeleteNow(Entity* entity)
{
    if (!entity || entity->isDestroyed)
        return;
    const MutexLock guard(GameCore::GetEntityLock());
    // Keeps the entity alive when its parent lets go of it.
    const SmartPtr<Entity> self(entity);
    if (IsDeferred())
        QueueForDeletion(entity);
    else if (!entity->ReturnHome())
        Destroy(*entity);
}

void ComponentDeletion::QueueForDeletion(Entity* entity)
{
    if (!entity || entity->isDestroyed)
        return;
    const MutexLock guard(GameCore::GetEntityLock());
    Queue& queue = GetDeletions();
    // Stays unmarked and keeps its name, because FlushDeletions may still return it home.
    if (entity->extras && entity->extras->home)
    {
        queue.emplace_back(entity);
        return;
    }
    // Makes the name available for new entities.
    entity->name = Format("{0}_(to be deleted no:{1})", entity->GetName(), queue.size());
    entity->isRenamable = false;
    entity->isLoaded = false;
    entity->isDestroyed = true;
    queue.emplace_back(entity);
}

void ComponentDeletion::FlushDeletions()
{
    if (IsDeferred())
        return;
    const MutexLock guard(GameCore::GetEntityLock());
    // Takes the queue over first, so deletions requested meanwhile wait for the next flush.
    const Queue queue = std::exchange(GetDeletions(), {});
    for (const SmartPtr<Entity>& entity : queue)
        if (entity->isDestroyed || !entity->ReturnHome())
            Destroy(*entity);
}

void ComponentDeletion::Destroy(Entity& entity)
{
    entity.isLoaded = false;
    entity.isDestroyed = true;
    // Children remove themselves from their parent, so the loop needs a list they can't change.
    const Queue children = std::exchange(entity.children, {});
    for (const SmartPtr<Entity>& child : children)
        Destroy(*child);
    if (entity.extras)
        std::exchange(entity.extras->onDestroyed, nullptr)(entity);
    entity.RemoveFromParent(AttachReason::Destroyed);
}

void ComponentDeletion::QueueForUnload(SmartPtr<Entity> entity) { GetUnloads().push_back(std::move(entity)); }

void ComponentDeletion::FlushUnloads()
{
    const Queue queue = std::exchange(GetUnloads(), {});
    // An entity that got a parent or was destroyed since it was queued is skipped.
    for (const SmartPtr<Entity>& entity : queue)
        if (!entity->parent && entity->isLoaded && !entity->isDestroyed)
            entity->UnloadDescendants();
}
}
