/*
 * Puts a player's saved game together from parts and takes it through loading, writing, starting
 * over and merging. The constructor adds the parts, and Reset, Bind and Merge treat them as a
 * whole, so a new part has to be added there to be saved at all. Load reads the file of a slot and
 * falls back to StartAnew, which fills the profile from a definition. A copy of the game comes in
 * through MergeCopy: it compares versions and clear counters before Merge joins the two games part
 * by part.
 */
#include "game/profile/PlayerProfile.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "game/defs/DefProfile.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/Advertising.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/ControlTunings.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/SavedBags.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

#include <sstream>

namespace Tavrel
{
// Many parts take others as arguments, so those must exist first: story and statistics come before
// prompts, advertising and wallet, for example. C++ initializes members in the order of their
// declaration in the class, not of this list, so a new part needs the right place there too.
PlayerProfile::PlayerProfile(int64_t now)
    : SaveRecord(now), story(parts.Add<StoryProgress>()), statistics(parts.Add<PlayStatistics>()),
      sections(parts.Add<GameSections>(*this)), identity(parts.Add<PlayerIdentity>(*this)),
      prompts(parts.Add<PlayerPrompts>(*this, story)), advertising(parts.Add<Advertising>(*this, statistics)),
      wallet(parts.Add<Wallet>(*this, statistics)), experience(parts.Add<Experience>(wallet)),
      materials(parts.Add<Materials>(*this)), research(parts.Add<Research>(*this)), energy(parts.Add<Energy>(*this)),
      jetpacks(parts.Add<JetpackProgress>(wallet)), powerups(parts.Add<Powerups>(*this, wallet)),
      wowMoments(parts.Add<WowMoments>(*this, wallet, materials)),
      badges(parts.Add<BadgeCase>(*this, wallet, materials, sections)), wardrobe(parts.Add<Wardrobe>(*this)),
      shop(parts.Add<ShopState>(*this, story, wardrobe)), missions(parts.Add<DailyMissions>()),
      calendar(parts.Add<LoginCalendar>(*this, materials)), seasons(parts.Add<Seasons>(*this, sections)),
      album(parts.Add<StickerAlbum>(*this)), factory(parts.Add<Factory>(*this, wallet, experience, sections)),
      arcade(parts.Add<ArcadeRecords>(*this)), endless(parts.Add<EndlessRecords>()),
      bossRush(parts.Add<BossRushProgress>(story)), challenges(parts.Add<ChallengeProgress>(*this)),
      bags(parts.Add<SavedBags>()), controls(parts.Add<ControlTunings>())
{
}

PlayerProfile::PlayerProfile() : PlayerProfile(Timing::GetWallClockSeconds()) {}

namespace
{
// The order of the keys in saved games has never changed, whichever part they belong to. New keys needn't be listed;
// they come last.
constexpr const char* KeyOrder =
    "server_time jetpack country_code powerup_upgrades wow_moments_upgrades badges_upgrades badges_materials "
    "badge_slots factory_buildings_upgrades factory_quest_slots factory_events factory_events_random_bag currencies "
    "spent_currencies pending_currencies lifetime_currencies gacha sections shop_items_info interstitial_counters "
    "game_mode_records game_mode_uis stickers season_events trophies factory_events_unlocked enemies_defeated_list "
    "hero_skin hero_skin_times last_random_hero_skin hero_skins jetpack_skin jetpack_skin_times "
    "last_random_jetpack_skin jetpack_skins unlocked_wow_skins equipped_wow_skins avatars user_name "
    "user_name_first_edit user_avatar allow_notifications notification_prompt_times_shown "
    "notification_prompt_last_time_shown endgame_popup_shown anniversary_gift_given energy energy_time played_races "
    "story_lab_idx stickers_last_story_lab_checked stickers_pending_notification endless_last_story_lab_checked "
    "endless_pending_notification endless_leaderboard_discovered challenges_pending_notification "
    "challenges_discovered last_challenge_set_discovered bossrush_leaderboard_discovered random_hero_skin_discovered "
    "random_jetpack_skin_discovered pending_lab_dialogue_previous_update kudos spawn_loot_hc prestige "
    "endless_mode_highscore endless_lifetime_played endless_defeated_pinatas endless_defeated_elites "
    "endless_defeated_minibosses endless_defeated_bosses num_rate_app_requests app_rated popup_early_access_shown "
    "current_ad_set powerups_used wows_used factory_events_done factory_quests_done enemies_defeated revived_times "
    "blueprints stickies daily_stickies remember_upgrade_play_counter remember_upgrade_shown random_bags daily_login "
    "mission_slots mission_completed_counters missions_refresh_time missions_current_day new_missions_to_check "
    "total_missions_completed missions_random_bag current_day auto_increment_day game_session total_purchases "
    "runs_btw_xp_level_up install_version debug_control_schemes boss_rush challenge_mode";
}

PlayedGame::PlayedGame(int slot, bool fetchesCloud)
{
    LoadCommonProperties(profile);
    profile.Load(slot, fetchesCloud);
}

void PlayerProfile::Reset()
{
    SaveRecord::Reset();
    // The parts are overwritten with those of a new profile. Whatever has to survive a reset must
    // be copied into it before CopyFrom, or it is lost.
    PlayerProfile fresh(Now());
    // What we know about the player and the device stays.
    fresh.identity.countryCode = identity.countryCode;
    fresh.prompts.upgradeReminderPlays = prompts.upgradeReminderPlays;
    fresh.prompts.isUpgradeReminderShown = prompts.isUpgradeReminderShown;
    fresh.wardrobe.KeepLastRandomHeroSkin(wardrobe);
    parts.CopyFrom(fresh.parts);
}

void PlayerProfile::Bind(JsonSerializer& json)
{
    SaveRecord::Bind(json);
    // The order of keys matters just for writing, so reading goes straight to the parts.
    if (json.IsReading())
    {
        parts.Bind(json);
        return BindFields(steadyClock, json);
    }

    // The parts write into an object of their own first, as they know nothing of the common order.
    // The keys are then moved over in that order.
    const JsonPtr written(json_object());
    JsonSerializer unordered(written.get(), JsonSerializer::Mode::Write);
    unordered.Add("server_time", json_integer(Now()));
    parts.Bind(unordered);
    BindFields(steadyClock, unordered);
    std::istringstream keys(KeyOrder);
    // Listed keys that nothing has written are skipped. The lookup only borrows the value, which
    // still belongs to the first object, so it needs a reference of its own before it is added to
    // the second.
    for (std::string key; keys >> key;)
        if (json_t* value = json_object_get(written.get(), key.c_str()))
            json.Add(key.c_str(), json_incref(value));
    // Adds the keys that the list doesn't name, and leaves those that are there already as they
    // are. If the parts write "new_key", "energy" and "jetpack", the result has "jetpack",
    // "energy", "new_key".
    json_object_update_missing(json.GetObject(), written.get());
}

void PlayerProfile::Load(int fromSlot, bool fetchesCloud)
{
    // A save that is still under way belongs to the previous slot, so it has to end before the
    // slot and the data change.
    FinishSaving();
    slot = fromSlot;
    Reset();
    SetKept(!IsAutomaticTest());
    // An automatic test gets a new game each time and returns before the slot's file or the cloud
    // is read.
    if (!IsKept())
        return StartAnew();
    if (!Read(GetProfileFileName(slot)))
        StartAnew();
    // Also happens after a new start, so a device without a file can still ask for the game in the
    // cloud.
    if (fetchesCloud)
        StartCloudFetch();
}

void PlayerProfile::StartAnew()
{
    const DefProfilesList& profiles = GetDefs<DefProfile>();
    // Without a definition the profile stays as the reset left it, and just the log tells.
    if (const DefProfile* start = IsAppClip() ? profiles.appClipProfile.Get() : profiles.startProfile.Get())
        ApplyProfileDef(*start);
    else
        Log("json/profiles.json names no start_profile: a new player has nothing, and his game isn't saved");
}

void PlayerProfile::NewProfile()
{
    Reset();
    StartAnew();
    // Marks the slot as started over. If the counter goes from 2 to 3, MergeCopy here ignores
    // copies that still have 2, and a device that is at 2 gives up its old game when it gets this
    // one.
    ++clearCounter;
    RequestSave(true);
}

// Resets first, so nothing of an earlier game mixes with the definition's values, apart from what
// Reset keeps. It doesn't ask for a save; NewProfile does that itself.
void PlayerProfile::ApplyProfileDef(const DefProfile& definition)
{
    Reset();
    Start(definition);
    jetpacks.SetNumUnlocked(definition.numUnlockedJetpacks);
    jetpacks.SetNumPurchased(definition.numPurchasedJetpacks);
    jetpacks.Select(definition.selectedJetpack.Get());
    jetpacks.SetUpgradeLevels(definition.healthLevel, definition.cannonLevel);
    jetpacks.RaiseKudos(definition.kudos);
    for (const auto& start : definition.powerups)
        powerups.SetLevel(start.record.Get(), start.level);
    for (const auto& start : definition.wowMoments)
        wowMoments.SetLevel(start.record.Get(), start.level);
    for (const auto& start : definition.badges)
        badges.SetLevel(start.record.Get(), start.level);
    for (const auto& start : definition.factoryBuildings)
    {
        factory.SetUnlocked(start.record.Get(), start.isUnlocked);
        factory.SetLevel(start.record.Get(), start.level);
    }
    wallet.Set(Currency::Coins, definition.coins);
    wallet.Set(Currency::HC, definition.hc);
    wallet.Set(Currency::XP, definition.xp);
    energy.Set(definition.energy);
    story.labIndex = definition.GetStoryLabIndex();
    factory.events.isDiscovered = definition.hasDiscoveredFactoryEvent;
}

void PlayerProfile::BeginGameSession()
{
    ++statistics.gameSessions;
    RequestSave();
}

// False means that the copy is the very same save or comes from a newer version of the format.
// True covers the other cases, even those where nothing was taken over because the copy is older.
bool PlayerProfile::MergeCopy(JsonSerializer& copy)
{
    PlayerProfile other;
    // Reads the copy into a profile of its own, so this one is untouched until the version and the
    // counter are checked.
    other.Bind(copy);
    // Fields of a newer format could be unknown here and get lost in a merge, so the conflict is
    // noted and this game stays as it is.
    if (other.GetSaveVersion() > Version)
    {
        hasCloudVersionConflict = true;
        return false;
    }
    if (other.clearCounter < clearCounter) // the slot was started over here
        return true;
    // The slot was started over elsewhere, so the game here is outdated. With 1 here and 2 in the
    // copy, this profile is emptied, takes over the 2, and the merge then fills it from the copy.
    if (other.clearCounter > clearCounter)
    {
        const bool isPlayerKnown = isOnboardingFinished; // the story only says so at the start
        Reset();
        isOnboardingFinished = isPlayerKnown;
        clearCounter = other.clearCounter;
    }
    return Merge(other);
}

bool PlayerProfile::Merge(const PlayerProfile& other)
{
    // Equal save ids mean the same save, so there is nothing to merge.
    if (other.GetSaveGuid() == GetSaveGuid())
        return false;
    // An older save of the same game has nothing new. But it can be a newer one, if the player has restored his files
    // from a backup.
    constexpr double Rounding = 0.1; // seconds
    // The local id tells whether both come from the same line of saves. With 3600 seconds played
    // here, a copy with 3600.05 counts as no newer and is skipped, while one with 3700 is merged.
    if (other.GetLocalGuid() == GetLocalGuid() && other.GetTotalTimePlayed() <= GetTotalTimePlayed() + Rounding)
        return true;
    // Taken before anything is merged, so that the three steps below decide by the same terms even
    // though they change this profile. The first is the lead in prestige: 3 in the copy and 2 here
    // give 1, and a negative number means that this game is ahead. The second tells whether the
    // copy was played longer.
    const MergeTerms terms{other.story.GetPrestige() - story.GetPrestige(),
                           other.GetTotalTimePlayed() > GetTotalTimePlayed()};
    SaveRecord::Merge(other, terms);
    parts.Merge(other.parts, terms);
    MergeFields(steadyClock, other.steadyClock, terms);
    return true;
}

// Starts the next prestige in the parts that take part in it. Others, such as badges, powerups,
// wardrobe and album, aren't called, so a part that has to react to prestige needs a line here.
void PlayerProfile::PrestigeReset()
{
    story.BeginPrestige();
    jetpacks.BeginPrestige();
    wallet.BeginPrestige();
    energy.BeginPrestige();
    research.BeginPrestige();
    materials.BeginPrestige();
    factory.BeginPrestige();
    missions.BeginPrestige();
    wowMoments.BeginPrestige();
    // The factory's section is locked separately, because its lock belongs to the sections and not
    // to the factory.
    sections.SetUnlocked(GameSection::Factory, false);
    controls.Clear();
    RequestSave(true);
}

// Opens the collections and upgrades, but leaves the story, the jetpacks and the wallet alone.
// Unlike PrestigeReset, it doesn't request a save itself.
void PlayerProfile::UnlockEverything()
{
    identity.avatars.SetAll(true);
    identity.trophies.SetAll(true);
    album.stickers.SetAll(true);
    factory.events.SetAllUnlocked(true);
    powerups.UnlockAll();
    wowMoments.UnlockAll();
    badges.UnlockAll();
    wardrobe.UnlockAll();
}
}
