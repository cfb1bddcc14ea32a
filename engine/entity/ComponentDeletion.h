#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel
{
// Destroys entities at times when no code is walking the tree. A destroyed entity leaves its parent; its memory is
// freed with the last SmartPtr to it.
class ComponentDeletion
{
public:
    using Entity = GameCore::GameCoreEntity;

    // While a Deferral exists, entities are only marked and queued. Use one during updates, drawing and events.
    class Deferral
    {
    public:
        Deferral() { ++deferrals; }
        ~Deferral() { --deferrals; }
        Deferral(const Deferral&) = delete;
        Deferral& operator=(const Deferral&) = delete;
    };

    static bool IsDeferred() { return deferrals > 0; }
    static void DeleteNow(Entity* entity); // queues it during a Deferral
    static void QueueForDeletion(Entity* entity);
    static void FlushDeletions(); // does nothing during a Deferral

    // For entities that have left their parent. They are unloaded unless they get a new one.
    static void QueueForUnload(SmartPtr<Entity> entity);
    static void FlushUnloads();

private:
    static void Destroy(Entity& entity);

    static inline int deferrals = 0;
};
}
