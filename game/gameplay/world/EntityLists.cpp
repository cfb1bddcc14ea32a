/*
 * Narrows a list to the entities near an x position, by sorting it once per step and then cutting
 * out a strip with two binary searches.
 */
#include "game/gameplay/world/EntityLists.h"

#include "game/gameplay/entity/GameEntity.h"

#include <algorithm>

namespace Tavrel
{
std::span<const EntityLists::Place> EntityLists::GetPlaces(List& list, float x, float reach)
{
    if (!std::exchange(list.arePlacesKnown, true))
    {
        list.places.clear();
        list.maxReach = 0;
        for (GameEntity* entity : list.entities)
        {
            list.places.push_back({entity, entity->GetPosition(), entity->GetReach()});
            list.maxReach = std::max(list.maxReach, entity->GetReach());
        }
        std::sort(list.places.begin(), list.places.end(),
                  [](const Place& a, const Place& b) { return a.position.x < b.position.x; });
    }
    // Uses the longest reach in the list, so that no wide entity is missed: reach 10, longest
    // reach 50 and Slack 24 give 84 units to each side.
    const float most = reach + list.maxReach + Slack;
    const auto isLeftOf = [](const Place& place, float edge) { return place.position.x < edge; };
    const auto first = std::lower_bound(list.places.begin(), list.places.end(), x - most, isLeftOf);
    return {first, std::lower_bound(first, list.places.end(), x + most, isLeftOf)};
}
}
