/*
 * Looks up the linked entity when it is first needed, through one resolver for all links. The
 * result is held weakly, so Resolve searches again once the entity is gone, and also after a
 * search that found nothing.
 */
#include "engine/entity/EntityLink.h"

namespace Tavrel::GameCore
{
namespace
{
EntityLink::Resolver& GetResolver()
{
    static EntityLink::Resolver& resolver = *new EntityLink::Resolver;
    return resolver;
}
}

void EntityLink::SetResolver(Resolver resolver) { GetResolver() = std::move(resolver); }

void EntityLink::Set(const AsciiString& newPrefab, const AsciiString& newPath)
{
    // Keeps the entity already found if the place is the same.
    if (prefab != newPrefab || path != newPath)
        *this = EntityLink(newPrefab, newPath);
}

void EntityLink::SetEntity(GameCoreEntity* found)
{
    if (!IsEmpty())
        entity = found;
}

GameCoreEntity* EntityLink::Resolve() const
{
    if (!IsEmpty() && !entity)
        entity = GetResolver()(prefab, path);
    return entity.Get();
}
}
