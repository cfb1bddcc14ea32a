/*
 * Turns the player's profile into JSON and back. PlayerProfile::Bind runs one chain of methods for
 * both directions, and the serializer decides whether a value is taken from the member or put into
 * it. Random bags of missions and factory events go into the file as saved state and not as the
 * live objects. After reading, Settle fits the values to the present definitions, drops entries
 * that have lost theirs and fills the bags again, so it has to come after the last field.
 */
#include "game/defs/DefFactory.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

// The saved game. Keys and their order are those of all games that players have; each is named once, for reading and
// writing. What a file lacks stays as it is in a new game.

namespace Tavrel
{
namespace
{
template <typename T>
void BindCurrencies(JsonSerializer& json, const char* key, std::array<T, CurrencyCount>& values)
{
    json.Object(key,
                [&values](JsonSerializer& currencies)
                {
                    for (size_t i = 0; i < CurrencyCount; ++i)
                    {
                        // The file goes by the currency's name and not by its position, so the
                        // array and NamesOf<Currency> must keep the same order.
                        const char* name = NamesOf<Currency>.texts[i].data();
                        // Has to be decided at compile time: a plain number has no Bind, so an
                        // ordinary if wouldn't compile for it.
                        if constexpr (std::is_same_v<T, MaskedInt>)
                            values[i].Bind(currencies, name);
                        else
                            currencies.Field(name, values[i]);
                    }
                });
}

// The places are those that the game has; a file only tells their state.
void BindGameModes(JsonSerializer& json, std::vector<GameModeRecord>& modes)
{
    if (!json.IsReading())
        return json.List("game_mode_records", modes);
    // Read into a list of its own, so that the modes the game has survive. If the game has A and B
    // and the file has B and C, A keeps its state, B takes the saved one and C is dropped.
    std::vector<GameModeRecord> saved;
    json.List("game_mode_records", saved);
    for (GameModeRecord& record : saved)
        for (GameModeRecord& known : modes)
            if (known.mode == record.mode)
                known = std::move(record);
}

// The pointer to member says which reference decides, so one function serves entries of different
// types.
template <typename T, typename Record>
void ForgetMissing(std::vector<T>& entries, DefRef<Record> T::*reference)
{
    std::erase_if(entries, [reference](const T& entry) { return !(entry.*reference); });
}

int ClampUpgrade(int level, int jetpacks)
{
    // Levels run from 0 across all bought jetpacks, so the top one is one less than their sum:
    // with 2 jetpacks of 5 levels, a saved 12 becomes 9. Anything below 1 becomes 0.
    return level < 1 ? 0 : std::min(level, JetpackProgress::LevelsPerJetpack * jetpacks - 1);
}
}

void PlayerProfile::Bind(JsonSerializer& json)
{
    SaveRecord::Bind(json);
    // The time of writing is added only on the way out; this method doesn't read it back.
    if (!json.IsReading())
        json.Add("server_time", json_integer(Now()));
    BindProgress(json);
    BindBalances(json);
    BindModes(json);
    BindCollections(json);
    BindFacts(json);
    BindCalendar(json);
    json.List("debug_control_schemes", own.controlTunings);
    json.Field("boss_rush", own.bossRush);
    json.Field("challenge_mode", own.challenges);
    // Needs all that was read above: the upgrades are cut by the jetpacks bought, and the bag of
    // factory events depends on two lists that are read in different methods. Writing leaves the
    // profile unchanged.
    if (json.IsReading())
        Settle();
}

void PlayerProfile::BindProgress(JsonSerializer& json)
{
    json.Field("jetpack", own.jetpack);
    json.Field("country_code", facts.countryCode);
    json.Object("powerup_upgrades", [this](JsonSerializer& list) { own.powerups.Bind(list, "powerups"); });
    json.Object("wow_moments_upgrades", [this](JsonSerializer& list) { own.wowMoments.Bind(list, "wow_moments"); });
    json.Object("badges_upgrades",
                [this](JsonSerializer& list)
                {
                    // These two fields share the object with the list of badges, so they are bound
                    // inside it and not at the top level.
                    list.Field("gemology_target", own.gemologyTarget);
                    list.Field("gemology_counter", own.gemologyCounter);
                    own.badges.Bind(list, "badges");
                });
    json.List("badges_materials", own.materials, "value");
    json.List("badge_slots", own.badgeSlots);
    json.Object("factory_buildings_upgrades",
                [this](JsonSerializer& list) { own.buildings.Bind(list, "factory_buildings"); });
    json.List("factory_quest_slots", own.questSlots);
    json.Object("factory_events",
                [this](JsonSerializer& events)
                {
                    events.Field("current_factory_event", own.factoryEvent);
                    events.Field("factory_event_time", own.factoryEventTime);
                    // Kept in facts but written beside the event it describes: the layout of the
                    // file follows its keys, not the struct that holds a member. Moving a member
                    // between own and facts must leave its place here alone.
                    events.Field("factory_event_discovery", facts.isFactoryEventDiscovered);
                });
    // Only the saved state is bound. A draw from the live bag that isn't followed by Save() never
    // reaches the file; TryStartFactoryEvent shows the order.
    json.List("factory_events_random_bag", own.savedFactoryEventBag);
}

void PlayerProfile::BindBalances(JsonSerializer& json)
{
    // The four arrays share one layout, so a new currency with a name enters all of them without a
    // change here.
    BindCurrencies(json, "currencies", own.currencies);
    BindCurrencies(json, "spent_currencies", own.spent);
    BindCurrencies(json, "pending_currencies", own.pending);
    BindCurrencies(json, "lifetime_currencies", own.lifetime);
    json.Object("gacha",
                [this](JsonSerializer& gacha)
                {
                    gacha.Field("gacha_tokens", own.gachaTokens);
                    gacha.Field("gacha_play_counter", own.gachaPlays);
                    BindByName<PowerupRarity>(gacha, "gacha_rarity_counters", "id", own.rarityCounters,
                                              [](JsonSerializer& rarity, int& count) { rarity.Field("value", count); });
                });
}

void PlayerProfile::BindModes(JsonSerializer& json)
{
    // The caller gives the key that holds an entry's name, here "id" and for the interstitials
    // "ad_reason"; the lambda binds the rest of the entry.
    BindByName<GameSection>(json, "sections", "id", own.sections,
                            [](JsonSerializer& section, SectionState& state)
                            {
                                section.Field("unlocked", state.isUnlocked);
                                section.Field("discovered", state.isDiscovered);
                            });
    json.List("shop_items_info", own.shopItems);
    BindByName<InterstitialPlacement>(json, "interstitial_counters", "ad_reason", own.interstitialCounters,
                                      [](JsonSerializer& placement, int& count) { placement.Field("counter", count); });
    // Not a plain list like its neighbours, because reading must not replace the modes set up by
    // the game.
    BindGameModes(json, own.gameModes);
    json.List("game_mode_uis", own.gameModePanels);
}

void PlayerProfile::BindCollections(JsonSerializer& json)
{
    own.stickers.Bind(json, "stickers");
    // Entries come in as they were saved. Settle drops those without an event, and entries from an
    // earlier period stay until MakeSeason replaces them.
    json.List("season_events", own.seasons);
    own.trophies.Bind(json, "trophies");
    // The bag can't be filled here, although its saved state was read in BindProgress: that is
    // left to Settle, once all lists are in.
    json.List("factory_events_unlocked", own.factoryEvents);
    json.List("enemies_defeated_list", own.enemyKills);
    json.Field("hero_skin", own.heroSkin);
    json.Field("hero_skin_times", own.heroSkinTimes);
    json.Field("last_random_hero_skin", own.lastRandomHeroSkin);
    own.heroSkins.Bind(json, "hero_skins");
    json.Field("jetpack_skin", own.jetpackSkin);
    json.Field("jetpack_skin_times", own.jetpackSkinTimes);
    json.Field("last_random_jetpack_skin", own.lastRandomJetpackSkin);
    own.jetpackSkins.Bind(json, "jetpack_skins");
    own.wowSkins.Bind(json, "unlocked_wow_skins");
    own.equippedWowSkins.Bind(json, "equipped_wow_skins");
    own.avatars.Bind(json, "avatars");
    json.Field("user_name", facts.userName);
    json.Field("user_name_first_edit", facts.isUserNameFirstEdit);
    json.Field("user_avatar", own.userAvatar);
    json.Field("allow_notifications", facts.allowsNotifications);
    json.Field("notification_prompt_times_shown", own.notificationPrompts);
    json.Field("notification_prompt_last_time_shown", own.notificationPromptTime);
    json.Field("endgame_popup_shown", facts.isEndgamePopupShown);
    json.Field("anniversary_gift_given", facts.isAnniversaryGiftGiven);
}

void PlayerProfile::BindFacts(JsonSerializer& json)
{
    // Energy, like kudos below, brings its own Bind and isn't passed to Field as the plain members
    // around it are.
    own.energy.Bind(json, "energy");
    json.Field("energy_time", own.energyTime);
    json.Field("played_races", facts.playedRaces);
    json.Field("story_lab_idx", facts.storyLabIndex);
    json.Field("stickers_last_story_lab_checked", facts.stickersLastStoryLabChecked);
    json.Field("stickers_pending_notification", facts.isStickersNotificationPending);
    json.Field("endless_last_story_lab_checked", facts.endlessLastStoryLabChecked);
    json.Field("endless_pending_notification", facts.isEndlessNotificationPending);
    json.Field("endless_leaderboard_discovered", facts.isEndlessLeaderboardDiscovered);
    json.Field("challenges_pending_notification", facts.isChallengesNotificationPending);
    json.Field("challenges_discovered", facts.areChallengesDiscovered);
    json.Field("last_challenge_set_discovered", facts.lastChallengeSetDiscovered);
    json.Field("bossrush_leaderboard_discovered", facts.isBossRushLeaderboardDiscovered);
    json.Field("random_hero_skin_discovered", facts.isRandomHeroSkinDiscovered);
    json.Field("random_jetpack_skin_discovered", facts.isRandomJetpackSkinDiscovered);
    json.Field("pending_lab_dialogue_previous_update", facts.isLabDialoguePending);
    own.kudos.Bind(json, "kudos");
    json.Field("spawn_loot_hc", facts.dropsHC);
    json.Field("prestige", own.prestige);
    json.Field("endless_mode_highscore", own.endlessHighscore);
    json.Field("endless_lifetime_played", facts.endlessPlayed);
    json.Field("endless_defeated_pinatas", facts.endlessPinatas);
    json.Field("endless_defeated_elites", facts.endlessElites);
    json.Field("endless_defeated_minibosses", facts.endlessMinibosses);
    json.Field("endless_defeated_bosses", facts.endlessBosses);
    json.Field("num_rate_app_requests", own.ratingRequests);
    json.Field("app_rated", own.isAppRated);
    json.Field("popup_early_access_shown", own.isEarlyAccessPopupShown);
    json.Field("current_ad_set", own.adSet);
    json.Field("powerups_used", facts.powerupsUsed);
    json.Field("wows_used", facts.wowsUsed);
    json.Field("factory_events_done", facts.factoryEventsDone);
    json.Field("factory_quests_done", facts.factoryQuestsDone);
    json.Field("enemies_defeated", facts.enemiesDefeated);
    json.Field("revived_times", facts.revivedTimes);
    json.Field("blueprints", own.blueprints);
    json.Field("stickies", own.stickies);
    // Saved so that a restart on the same day doesn't begin a new count; AdvanceLoginDay sets it
    // to 0 when the day changes.
    json.Field("daily_stickies", own.dailyStickies);
    json.Field("remember_upgrade_play_counter", facts.upgradeReminderPlays);
    json.Field("remember_upgrade_shown", facts.isUpgradeReminderShown);
}

void PlayerProfile::BindCalendar(JsonSerializer& json)
{
    json.List("random_bags", own.bags);
    json.Field("daily_login", own.dailyLogin);
    // The slots are taken over unchecked at this point; Settle empties those that have no mission
    // or an unknown state.
    json.List("mission_slots", missions.slots);
    json.List("mission_completed_counters", missions.claims, "counter");
    json.Field("missions_refresh_time", missions.refreshTime);
    json.Field("missions_current_day", missions.day);
    json.Field("new_missions_to_check", missions.hasNewToCheck);
    json.Field("total_missions_completed", missions.totalCompleted);
    json.List("missions_random_bag", missions.savedBag);
    json.Field("current_day", own.day);
    json.Field("auto_increment_day", own.autoIncrementDay);
    json.Field("game_session", own.gameSessions);
    json.Field("total_purchases", facts.totalPurchases);
    json.Field("runs_btw_xp_level_up", facts.racesAtXpLevelUp);
    json.Field("install_version", own.installVersion);
}

void PlayerProfile::Settle()
{
    JetpackProgress& jetpack = own.jetpack;
    // The definitions set the limits: if the game has 6 jetpacks, a saved 8 becomes 6.
    const int jetpacks = int(GetDefs<DefJetpack>().GetCount());
    jetpack.unlocked = std::clamp(jetpack.unlocked, 0, jetpacks);
    jetpack.purchased = std::clamp(jetpack.purchased, 0, jetpacks);
    // Must come after purchased has been clamped, or a count that is too high would let levels
    // through that belong to no jetpack.
    jetpack.health = ClampUpgrade(jetpack.health, jetpack.purchased);
    jetpack.cannon = ClampUpgrade(jetpack.cannon, jetpack.purchased);
    // The upper bound is the count itself and not the last index: with 20 story labs, an index of
    // 20 is kept.
    facts.storyLabIndex = std::clamp(facts.storyLabIndex, 0, GetDefs<DefLab>().GetStoryLabCount());
    // On a day that the calendar doesn't have, no reward could be claimed, and no other day would follow.
    own.dailyLogin.day =
        std::clamp(own.dailyLogin.day, 0, std::max(int(GetMetaTables()->dailyLoginRewards.size()) - 1, 0));

    // Only offers are tied to the meta tables here; items of other types keep their state even if
    // no row is found.
    const auto isGone = [](const ShopItemState& item)
    { return item.type == ShopItemState::Type::Offer && !GetMetaTables()->FindShopItem(item.id); };
    std::erase_if(own.shopItems, isGone);
    for (ShopItemState& item : own.shopItems)
        if (const DefShopItem* shown = GetDefs<DefShopItem>().FindById(item.id);
            shown && item.type == ShopItemState::Type::Offer)
            item.isPopupPending |= shown->isShownOnAppLaunch;

    // Seasons are looked up by their event, so an entry with an empty reference could never be
    // found again and would only be written out each time.
    ForgetMissing(own.seasons, &SeasonProgress::event);
    ForgetMissing(own.controlTunings, &ControlTuning::scheme);
    for (MissionSlot& mission : missions.slots)
    {
        if (!mission.mission || mission.state == MissionSlot::State::Unknown)
            mission = {}; // another one takes its place
        // After a load the shown progress is level with the real one, so progress made before it
        // isn't left over to be shown as new.
        mission.shownProgress = mission.progress;
    }
    FillMissionBag();
    // Uses the unlocked events and the saved state just read. Without this call,
    // TryStartFactoryEvent would draw from a bag that knows nothing of the loaded game.
    FillFactoryEventBag();
}
}
