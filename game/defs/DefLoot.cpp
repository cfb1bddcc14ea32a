/*
 * Reads and writes loot records: each holds a nested list of variations, whose weight, type and
 * two lists of entities are bound here.
 */
#include "game/defs/DefLoot.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefLootVariation::Type> = MakeNames("coin", "hc", "xp", "health", "other");

void DefLootVariation::Bind(JsonSerializer& json)
{
    json.Field("weight", weight);
    json.Field("type", type);
    json.References("entities", entities, "entity");
    json.References("entities_max_reached", entitiesMaxReached, "entity");
}

void DefLoot::Bind(JsonSerializer& json) { variations.Bind(json, "variations"); }
}
