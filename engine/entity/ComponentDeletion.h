#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel
{
// Destroys entities when no code is walking the tree. A destroyed entity leaves its parent, and its memory goes
// when the last SmartPtr to it does.
class ComponentDeletion
{
public:
    using Entity = GameCore::GameCoreEntity;

    // While one of these exists, entities are only marked and queued. Hold one during updates, drawing and events.
    class Deferral
    {
    public:
        Deferral() { ++deferrals; }
        ~Deferral() { --deferrals; }
        Deferral(const Deferral&) = delete;
        Deferral& operator=(const Deferral&) = delete;
    };

    static bool IsDeferred() { return deferrals > 0; }
    static void DeleteNow(Entity* entity); // queues it while deferred
    static void QueueForDeletion(Entity* entity);
    static void FlushDeletions(); // does nothing while deferred

    // Entities that left their parent; without a new one they are unloaded.
    static void QueueForUnload(SmartPtr<Entity> entity);
    static void FlushUnloads();

private:
    static void Destroy(Entity& entity);

    static inline int deferrals = 0;
};
}
