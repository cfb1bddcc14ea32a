/*
 * Binds events, their rewards, days and pictures to JSON, and answers questions about them.
 * GetPeriod works out which repetition counts at a given time, GetDayMission finds a day's
 * mission, and IsBonusForVisit tells what the bonus reward is for. All three read the bound
 * fields, so Bind has to come first. BindSettings handles the values that belong to the whole
 * list.
 */
#include "game/defs/DefEvent.h"

#include "engine/core/Duration.h"
#include "game/defs/DefMission.h"

namespace Tavrel
{
template <>
inline constexpr auto NamesOf<DefEventReward::UnlockMethod> = MakeNames("visit_url", "complete_all_missions");
template <>
inline constexpr auto NamesOf<DefEvent::Type> = MakeNames("event", "mini_event");

void DefEventReward::Bind(JsonSerializer& json)
{
    json.Field("icon_atlas", icon.atlas);
    json.Field("icon_texture", icon.texture);
    json.Field("dialogue", dialogue);
    // Binds the base's keys into the same object, so a reward's look stands beside its coins and
    // title.
    LookReward::Bind(json);
    json.References("trophies", trophies, "value");
    json.List("factory_events", factoryEvents, "value");
    json.Field("coins", coins);
    json.Field("hc", hc);
    json.Field("gacha_tokens", gachaTokens);
    json.Field("big_icon", hasBigIcon);
    json.Field("title", title);
    json.Field("unlock_method", unlockMethod);
}

void DefEvent::Icons::Bind(JsonSerializer& json)
{
    json.Field("title_atlas", title.atlas);
    json.Field("title_texture", title.texture);
    json.Field("token_atlas", token.atlas);
    json.Field("token_texture", token.texture);
    json.Field("background_atlas", background.atlas);
    json.Field("background_texture", background.texture);
    json.Field("pattern_atlas", pattern.atlas);
    json.Field("pattern_texture", pattern.texture);
    json.Field("main_menu_spine_atlas", mainMenuSpineAtlas);
    json.Field("main_menu_spine_skel", mainMenuSpineSkeleton);
    json.Field("main_menu_spine_anim", mainMenuSpineAnim);
    json.Field("main_menu_spine_anim_next_event", mainMenuSpineAnimNextEvent);
}

void DefEvent::Day::Bind(JsonSerializer& json) { json.Field("mission", mission); }

void DefEvent::Bind(JsonSerializer& json)
{
    json.Field("type", type);
    json.Field("name", name);
    json.Field("description", description);
    json.List("rewards", rewards, "value");
    json.Field("spawn_flying_entity", spawnFlyingEntity);
    json.Field("ui_trigger_screen", uiTriggerScreen);
    json.Field("ui_trigger_swipie", uiTriggerSwipie);
    json.Field("icons", icons);
    json.Field("enabled", isEnabled);
    json.Field("num_days_currency", numDaysCurrency);
    json.Field("start_time", startTime);
    json.Field("end_time", endTime);
    json.Field("repeat_days", repeatDays);
    json.List("missions", days, "value");
    json.Field("start_dialogue", startDialogue);
    json.Field("main_menu_back_atlas", mainMenuBack.atlas);
    json.Field("main_menu_back_texture", mainMenuBack.texture);
    json.Field("popup_atlas", popup.atlas);
    json.Field("popup_texture", popup.texture);
    json.Field("popup_title", popupTitle);
    json.Field("popup_description", popupDescription);
    json.Field("game_mode", gameMode);
    json.Field("leaderboard_id", leaderboardId);
    json.Unused({"endless"});
    json.Field("endless_reward_set_id", endlessRewardSetId);
    json.Field("xpromo_title", xpromo.title);
    json.Field("xpromo_desc", xpromo.description);
    json.Field("xpromo_icon_app_texture", xpromo.iconApp.texture);
    json.Field("xpromo_icon_app_atlas", xpromo.iconApp.atlas);
    json.Field("xpromo_icon_reward_texture", xpromo.iconReward.texture);
    json.Field("xpromo_icon_reward_atlas", xpromo.iconReward.atlas);
    json.Field("xpromo_url", xpromo.url);
}

DefEvent::Period DefEvent::GetPeriod(int64_t time) const
{
    // Covers an event that happens once, whose period stays the same even after its end, and a
    // repeating one whose first run isn't over. It also keeps a cycle of 0 out of the division
    // below.
    if (repeatDays <= 0 || time < endTime)
        return {startTime, endTime};
    const int64_t cycle = repeatDays * SecondsPerDay;
    // Counts the whole cycles since the first end and adds one. With days 0 to 7 repeated every
    // 28, day 36 gives 29 / 28 + 1 = 2 cycles, so days 56 to 63. Day 7 itself gives days 28 to 35,
    // because the end isn't part of a period.
    const int64_t shift = ((time - endTime) / cycle + 1) * cycle;
    return {startTime + shift, endTime + shift};
}

const DefSeasonMission* DefEvent::GetDayMission(int day) const
{
    // The cast turns a negative day into a huge number, so one comparison rejects both -1 and 20,
    // which is one past the last day.
    return size_t(day) < days.size() ? days[size_t(day)].mission.Get() : nullptr;
}

bool DefEvent::IsBonusForVisit() const
{
    // VisitUrl is also the default method, so the address has to be checked as well: without one,
    // the bonus isn't for a visit.
    return rewards[BonusReward].unlockMethod == DefEventReward::UnlockMethod::VisitUrl && !xpromo.url.IsEmpty();
}

void DefEventsList::BindSettings(JsonSerializer& json)
{
    // This switch belongs to the list; each event has another of its own.
    json.Field("enabled", isEnabled);
    json.Field("default_coins_reward", defaultCoinsReward);
    json.Field("spawn_flying_currency_time", spawnFlyingCurrencyTime);
    json.Field("xpromo_desc", xpromoDescription);
}
}
