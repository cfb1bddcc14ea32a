/*
 * Binds an achievement to its JSON keys and gives its types their names in the files. The type is
 * bound first, because it decides which of the special settings are bound after it.
 */
#include "game/defs/DefAchievement.h"

namespace Tavrel
{
// The names stand in the order of the enum, so a new type needs the same position in both.
template <>
inline constexpr auto NamesOf<DefAchievement::Type> = MakeNames(
    "arcade_ftux", "complete_lab", "defeat_enemy", "pick_coins", "spend_coins", "pick_gems", "spend_currency",
    "use_powerup", "use_wow", "resurrect", "complete_mission", "unlock_factory_building", "max_level_factory_building",
    "complete_factory_quest", "complete_factory_event", "play_gacha", "collect_powerup", "collect_legendary_powerup",
    "max_level_powerup", "collect_jetpack_skin", "collect_hero_skin", "try_badge", "max_level_badge", "try_wow",
    "max_level_wow", "game_mode_play", "game_mode_play_variety", "game_mode_record", "endless_play",
    "endless_defeat_pinata", "endless_defeat_elite", "endless_defeat_miniboss", "endless_defeat_boss");

void DefAchievement::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("amount", amount);
    json.Unused({"story_lab_idx", "record", "wow_moment"}); // files may keep the settings of other types
    // For "complete_lab" only the lab's index is read; the record and the wow moment keep their
    // defaults.
    if (type == Type::CompleteLab)
        json.Field("story_lab_idx", storyLabIndex);
    if (type == Type::GameModeRecord)
        json.Field("record", record);
    if (type == Type::TryWow)
        json.Field("wow_moment", wowMoment);
}
}
