/*
 * Ties daily and season missions to their JSON and decides which entities a mission's filter lets
 * through. A mission binds its icon and filter without a key of their own, so their keys stand
 * among the mission's. The tiers form a list in the order of Difficulty, because GetTier uses that
 * value as the index: Hard is 2, the third tier.
 */
#include "game/defs/DefMission.h"

#include "game/defs/DefEntity.h"
#include "game/defs/DefTag.h"

namespace Tavrel
{
void EntityFilter::Bind(JsonSerializer& json)
{
    json.List("entities_filter", entities, "value");
    json.References("tags_filter", tags, "guid");
}

bool EntityFilter::Matches(const DefEntity& entity) const
{
    // With both lists empty, every entity matches. Otherwise one hit is enough: an entity that
    // isn't listed still counts when HasAny finds one of its tags.
    return (entities.empty() && tags.empty()) ||
           std::find(entities.begin(), entities.end(), &entity) != entities.end() || HasAny(entity.entityTags, tags);
}

void DefMission::Tier::Bind(JsonSerializer& json)
{
    json.Field("enabled", isEnabled);
    json.Field("progress_required", progressRequired, NotNegative);
    json.Field("time", time, NotNegative);
}

void DefMission::Bind(JsonSerializer& json)
{
    json.Field("title", title);
    json.Field("desc", description);
    icon.Bind(json);
    json.Field("type", type);
    json.Field("gameplay_related", isPlayedInRun);
    json.Field("single_run", isSingleRun);
    json.Field("game_mode", gameMode);
    json.Field("hero_skin", heroSkin);
    json.Field("custom_event", customEvent);
    json.Field("story_lab", storyLab);
    filter.Bind(json);
    json.List("difficulties", tiers);
}

void DefMissionsList::BindSettings(JsonSerializer& json)
{
    json.Field("missions_enable", isEnabled);
    json.Field("forced_second_mission", forcedSecondMission);
}

void DefSeasonMission::Bind(JsonSerializer& json)
{
    json.Field("description", description);
    icon.Bind(json);
    json.Field("type", type);
    json.Field("progress_required", progressRequired, NotNegative);
    json.Field("time", time, NotNegative);
    filter.Bind(json);
    json.Field("game_mode", gameMode);
    json.Field("game_mode_extra", gameModeExtra);
    json.Field("hero_skin", heroSkin);
    json.Field("run_in_arcade_mode", runsInArcadeMode);
    json.Field("custom_event", customEvent);
}
}
