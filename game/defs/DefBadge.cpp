/*
 * Finds badges by type, binds them to JSON and works out their strength at a level. Runs and
 * screens use separate calculations, so a change to one doesn't carry over to the other.
 */
#include "game/defs/DefBadge.h"

#include "engine/core/Random.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefEntity.h"
#include "game/defs/MaxUpgradeLevel.h"

#include <cmath>

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefBadge::Type> = MakeNames("magnet", "gemology", "resistance", "extra_health",
                                                          "extra_damage", "critical_damage", "fire_rate",
                                                          "initial_coins");
template <>
inline constexpr auto NamesOf<DefBadge::StatMode> = MakeNames("value", "shown");

const DefBadge* DefBadge::FindFirst(Type type)
{
    // If several badges share a type, the first in database order wins. The result points to the
    // record itself.
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (badge.type == type)
            return &badge;
    return nullptr;
}

void DefBadge::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("name", name);
    json.Field("description", description);
    icon.Bind(json);
    json.Field("min", min);
    json.Field("max", max);
    json.Field("spread", spread);
    json.Field("stat_mode", statMode);
    json.Field("shown_min", shownMin);
    json.Field("shown_max", shownMax);
    json.Field("effect", effect);
    json.Field("resistance_type", resistance);
    json.References("gems", gems, "entity");
    json.Field("critical_entity", criticalEntity);
}

// A straight line from min to max: with 10 and 20, half the highest level gives 15. The level
// isn't limited here, so one beyond the highest overshoots max.
float DefBadge::GetValue(int level) const { return min + (max - min) / float(MaxUpgradeLevel) * float(level); }

float DefBadge::DrawValue(int level, Random& random) const
{
    const float value = GetValue(level);
    // A value of 2 with a spread of 5 draws from -3 to 7, and negative draws become 0. Without a
    // spread, the generator isn't touched.
    return std::max(spread > 0 ? random.NextBetween(value - spread, value + spread) : value, 0.0f);
}

int DefBadge::GetShownValue(int level) const
{
    // Small values need a range of their own: 0.1 to 0.4 would round to 0 at any level, while a
    // shown range of 10 to 40 gives 25 halfway.
    const auto [first, last] = statMode == StatMode::Value ? std::pair(min, max) : std::pair(shownMin, shownMax);
    return int(
        std::lround(first + (last - first) / float(MaxUpgradeLevel) * float(std::clamp(level, 0, MaxUpgradeLevel))));
}
}
