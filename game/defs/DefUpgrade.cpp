#include "game/defs/DefUpgrade.h"

#include "game/defs/DefEntity.h"
#include "game/defs/DefTag.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefUpgrade::Type> = MakeNames("health_increase", "attack_increase", "fire_rate_increase",
                                                            "health_drain", "bullets_main", "bullets_through",
                                                            "bullets_side", "bullets_diagonal", "bullets_back",
                                                            "shield_time", "shield_move", "zappers_move", "meteors",
                                                            "boomerang", "rebound", "rocket_launcher", "panel")
                                                      .OrElse(18);

void DefUpgrade::Level::Bind(JsonSerializer& json)
{
    json.Field("increment", increment);
    json.Field("ui_value", uiValue);
    json.Field("amount", amount);
    json.Field("powerup", powerup);
    json.Field("entity", entity);
    json.Field("time", time);
}

void DefUpgrade::Bind(JsonSerializer& json)
{
    json.Field("control_type", type);
    json.Field("enabled", isEnabled);
    json.Field("str_name", name);
    json.Field("str_value", valueText);
    json.Field("str_desc", description);
    json.Field("icon", icon.texture);
    json.Field("atlas", icon.atlas);
    json.List("levels", levels);
    json.References("tags_filter", tagsFilter, "guid");
}

int DefUpgrade::GetLevelValue(int index) const
{
    if (levels.empty())
        return 0;
    index = std::clamp(index, 0, int(levels.size()) - 1);
    const Level& level = levels[size_t(index)];
    switch (type)
    {
    case Type::HealthIncrease:
    case Type::AttackIncrease: return int(level.increment);
    case Type::FireRateIncrease: return level.uiValue;
    case Type::HealthDrain: return level.amount;
    case Type::BulletsMain: return index + 2; // the hero starts with one
    case Type::BulletsSide:
    case Type::BulletsDiagonal:
    case Type::BulletsBack:
    case Type::ShieldMove:
    case Type::ZappersMove:
    case Type::RocketLauncher: return index + 1;
    case Type::ShieldTime:
    case Type::Meteors:
    case Type::Boomerang:
    case Type::Rebound:
    case Type::Panel: return int(level.time);
    default: return 0;
    }
}

bool DefUpgrade::MatchesTags(const DefEntity& entity) const
{
    return tagsFilter.empty() || HasAny(entity.entityTags, tagsFilter);
}

void DefUpgradesList::BindSettings(JsonSerializer& json)
{
    json.Field("upgrades_enable", isEnabled);
    json.Field("upgrades_per_run", upgradesPerRun);
    json.Field("upgrade_selection_time", selectionTime);
    json.Field("upgrade_wave", wave);
}
}
