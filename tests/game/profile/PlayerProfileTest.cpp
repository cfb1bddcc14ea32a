/*
 * Checks what happens to a player's saved game when it is written, read back, merged with another
 * one or exchanged with the cloud. The tests of saving and loading work on the JSON text: a
 * profile is written, the text is changed, another profile reads it, and the results are compared.
 * The cloud tests drive the fixture's own profile step by step, and each stage builds on the
 * files, cloud record and coins that the stage before it left behind. The merge tests build pairs
 * of plain profiles instead and check which side wins for each kind of value.
 */
#include "game/defs/DefBadge.h"
#include "game/defs/DefProfile.h"
#include "game/defs/DefTag.h"
#include "game/profile/AgeGate.h"
#include "game/profile/CloudData.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/game/profile/ProfileFixture.h"

#include <gmock/gmock.h>

#include <set>
#include <thread>

using namespace Tavrel;

namespace
{
class PlayerProfileTest : public ProfileFixture
{
};

// Gives every number and switch in a saved game a different value, so that mixed-up fields are noticed.
void ChangeAll(json_t* value, int& counter, std::string_view key = {})
{
    // Reading brings these numbers back into a fixed range, as the cases with 99 further down show
    // for several of them. A value from the counter would not come back unchanged, so they get 2.
    // The price is that a mix-up among these few keys is not noticed.
    static const std::set<std::string_view> limited{"num_unlocked", "current_login_day", "num_purchased", "health",
                                                    "cannon",       "story_lab_idx",     "upgrade"};
    // The counter goes up before it is used: with 100 from the caller, the first number becomes
    // 101, the next 102. Real numbers get an extra half, which binary floating point holds
    // exactly, so one that passes through an integer on the way is noticed as well.
    if (json_is_integer(value))
        json_integer_set(value, limited.contains(key) ? 2 : ++counter);
    else if (json_is_real(value))
        json_real_set(value, ++counter + 0.5);
    // For anything but an array the size is 0 and the loop is skipped. Elements are passed on
    // without a key, so a number directly inside an array takes its value from the counter, while
    // the members of an object inside an array still have their names.
    for (size_t i = 0; i < json_array_size(value); ++i)
        ChangeAll(json_array_get(value, i), counter);
    const char* name;
    json_t* member;
    void* next;
    // The safe form fetches the next member before the body runs, because the body may replace the
    // current one. For a value that is not an object there is nothing to walk, which ends the
    // recursion at plain values.
    json_object_foreach_safe(value, next, name, member)
    {
        // Jansson shares one object for true and one for false, so a switch can't be changed in
        // place as numbers are; its parent gets the opposite value instead. A second pass over the
        // same game therefore restores the switches.
        if (json_is_boolean(member))
            json_object_set_new(value, name, json_boolean(!json_is_true(member)));
        else
            ChangeAll(member, counter, name);
    }
}
}

// Changes the written text rather than the profile, so that the values differ from those of a new
// profile and from each other. A field that the reader skips or puts in the wrong place then shows
// up when the second profile is written. The comparison is on text, so key order and number format
// count too.
TEST_F(PlayerProfileTest, EveryValueComesBackFromASavedGame)
{
    FillProfile(*GetProfile());
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    int counter = 100;
    ChangeAll(game.get(), counter);
    json_object_set_new(game.get(), "server_time", json_integer(Noon)); // always the time of the save
    const AsciiString changed = WriteJson(game.get());

    PlayerProfile other;
    // Sets the clock of the new profile without letting time pass, so that it writes the same
    // server time as the expected text.
    other.Update(0, Noon);
    Read(other, changed.View());
    EXPECT_STREQ(Write(other).CString(), changed.CString());
}

// Only new keys may come in, at the place where they are written.
TEST_F(PlayerProfileTest, SavedGamesKeepTheirKeysInOrder)
{
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    std::vector<std::string> keys;
    const char* key;
    json_t* value;
    // Jansson walks an object in the order in which its keys were inserted, which for parsed text
    // is the order in the text. Only the top level is looked at; the keys inside the parts are not
    // checked here.
    json_object_foreach(game.get(), key, value) keys.push_back(key);
    // The matcher compares length and position as well as names, so a missing, extra or moved key
    // fails. When a new key is added to the saved game, this list has to get it at the same place.
    EXPECT_THAT(keys, testing::ElementsAreArray({"save_guid",
                                                 "local_guid",
                                                 "save_allowed",
                                                 "music_enable",
                                                 "sfx_enable",
                                                 "scanlines_enable",
                                                 "3d_layers_enable",
                                                 "clear_counter",
                                                 "local_time",
                                                 "total_time_played",
                                                 "user_id",
                                                 "save_version",
                                                 "achieved_checkpoints",
                                                 "server_time",
                                                 "jetpack",
                                                 "country_code",
                                                 "powerup_upgrades",
                                                 "wow_moments_upgrades",
                                                 "badges_upgrades",
                                                 "badges_materials",
                                                 "badge_slots",
                                                 "factory_buildings_upgrades",
                                                 "factory_quest_slots",
                                                 "factory_events",
                                                 "factory_events_random_bag",
                                                 "currencies",
                                                 "spent_currencies",
                                                 "pending_currencies",
                                                 "lifetime_currencies",
                                                 "gacha",
                                                 "sections",
                                                 "shop_items_info",
                                                 "interstitial_counters",
                                                 "game_mode_records",
                                                 "game_mode_uis",
                                                 "stickers",
                                                 "season_events",
                                                 "trophies",
                                                 "factory_events_unlocked",
                                                 "enemies_defeated_list",
                                                 "hero_skin_times",
                                                 "hero_skins",
                                                 "jetpack_skin_times",
                                                 "jetpack_skins",
                                                 "unlocked_wow_skins",
                                                 "equipped_wow_skins",
                                                 "avatars",
                                                 "user_name",
                                                 "user_name_first_edit",
                                                 "allow_notifications",
                                                 "notification_prompt_times_shown",
                                                 "notification_prompt_last_time_shown",
                                                 "endgame_popup_shown",
                                                 "anniversary_gift_given",
                                                 "energy",
                                                 "energy_time",
                                                 "played_races",
                                                 "story_lab_idx",
                                                 "stickers_last_story_lab_checked",
                                                 "stickers_pending_notification",
                                                 "endless_last_story_lab_checked",
                                                 "endless_pending_notification",
                                                 "endless_leaderboard_discovered",
                                                 "challenges_pending_notification",
                                                 "challenges_discovered",
                                                 "last_challenge_set_discovered",
                                                 "bossrush_leaderboard_discovered",
                                                 "random_hero_skin_discovered",
                                                 "random_jetpack_skin_discovered",
                                                 "pending_lab_dialogue_previous_update",
                                                 "kudos",
                                                 "spawn_loot_hc",
                                                 "prestige",
                                                 "endless_mode_highscore",
                                                 "endless_lifetime_played",
                                                 "endless_defeated_pinatas",
                                                 "endless_defeated_elites",
                                                 "endless_defeated_minibosses",
                                                 "endless_defeated_bosses",
                                                 "num_rate_app_requests",
                                                 "app_rated",
                                                 "popup_early_access_shown",
                                                 "current_ad_set",
                                                 "powerups_used",
                                                 "wows_used",
                                                 "factory_events_done",
                                                 "factory_quests_done",
                                                 "enemies_defeated",
                                                 "revived_times",
                                                 "blueprints",
                                                 "stickies",
                                                 "daily_stickies",
                                                 "remember_upgrade_play_counter",
                                                 "remember_upgrade_shown",
                                                 "random_bags",
                                                 "daily_login",
                                                 "mission_slots",
                                                 "mission_completed_counters",
                                                 "missions_refresh_time",
                                                 "missions_current_day",
                                                 "new_missions_to_check",
                                                 "total_missions_completed",
                                                 "missions_random_bag",
                                                 "current_day",
                                                 "auto_increment_day",
                                                 "game_session",
                                                 "total_purchases",
                                                 "runs_btw_xp_level_up",
                                                 "install_version",
                                                 "debug_control_schemes",
                                                 "boss_rush",
                                                 "challenge_mode",
                                                 "story_lab_best_points",
                                                 "former_kudos_record",
                                                 "steady_time",
                                                 "steady_lead",
                                                 "clock_correction"}));
}

TEST_F(PlayerProfileTest, ReadsOtherVersionsAndDamagedValues)
{
    // One row of the table: a piece of a saved game, a way to get one number out of the profile
    // that has read it, and that number. The common type is a 64-bit integer, so levels, times and
    // yes-or-no answers all fit.
    struct Case
    {
        const char* game;
        std::function<int64_t(const PlayerProfile&)> get;
        int64_t expected;
    };
    const auto unlocked = [](const PlayerProfile& profile) { return profile.jetpacks.GetNumUnlocked(); };
    const auto health = [](const PlayerProfile& profile) { return profile.jetpacks.GetHealthLevel(); };
    // A time is saved as two 32-bit halves. With 1 in the upper half and -1 in the lower, the
    // lower counts as unsigned: 4294967296 + 4294967295 = 8589934591. Treating it as signed would
    // give a much earlier time.
    const auto loginTime = [](const PlayerProfile& profile) { return profile.calendar.GetLogin().lastCheckTime; };
    // Days count from 0, so day 99 ends at the last entry of the rewards table, which is its size
    // minus one.
    const auto loginDay = [](const PlayerProfile& profile) { return profile.calendar.GetLogin().day; };
    // Four of the five slots in the test game don't say whether they are unlocked, and two slots
    // count as open afterwards. A missing key alone doesn't open a slot.
    const auto openBadgeSlots = [](const PlayerProfile& profile) { return profile.badges.CountUnlockedSlots(); };
    // Turns a found item into 1 and a missing one into 0. The two cases differ only in their type:
    // the offer is dropped on reading, the ad with the same id is kept.
    const auto offers = [](const PlayerProfile& profile) { return profile.shop.GetItem("gone") != nullptr; };
    // Text in place of the number gives 0. The same case has a number among the sections and an
    // array where the boss rush object belongs; for those it is enough that reading gets through
    // them.
    const auto stickers = [](const PlayerProfile& profile) { return profile.materials.GetStickies(); };
    // Here -1 is the lowest value, not 0, so -9 ends at -1.
    const auto challenges = [](const PlayerProfile& profile) { return profile.challenges.lastSetDiscovered; };
    for (const Case& each : {
             // Numbers outside their range end at the nearest bound instead of being dropped: 99
             // unlocked jetpacks become 5, -3 become 0, and a health level of 99 becomes 29.
             Case{R"({"jetpack": {"num_unlocked": 99}})", unlocked, 5},
             Case{R"({"jetpack": {"num_unlocked": -3}})", unlocked, 0},
             Case{R"({"jetpack": {"num_purchased": 2, "upgrade": {"health": 99}}})", health, 29},
             Case{R"({"daily_login": {"last_check_time": {"h": 1, "l": -1}}})", loginTime, 8589934591},
             Case{R"({"daily_login": {"current_login_day": 99}})", loginDay,
                  int64_t(GetMetaTables()->dailyLoginRewards.size()) - 1},
             Case{R"({"badge_slots": [{}, {}, {"unlocked": false}, {}, {}]})", openBadgeSlots, 2},
             Case{R"({"shop_items_info": [{"id": "gone", "type": "offer"}]})", offers, 0},
             Case{R"({"shop_items_info": [{"id": "gone", "type": "ad"}]})", offers, 1},
             Case{R"({"stickies": "many", "sections": [{"id": "cellar", "unlocked": true}, 7], "stickers":
                 [{"sticker": "0123456789abcdef0123456789abcdef", "unlocked": true}], "boss_rush": []})",
                  stickers, 0},
             Case{R"({"last_challenge_set_discovered": -9})", challenges, -1},
         })
    {
        // Every case starts with a new profile, so that nothing read by one case can make the next
        // one pass. The text of the game is printed on failure to tell which row it was.
        PlayerProfile profile;
        Read(profile, each.game);
        EXPECT_EQ(each.get(profile), each.expected) << each.game;
    }

    // The same limit, but with a game written by a profile instead of by hand: a level set to 99
    // is 9 after writing and reading.
    const DefPowerup* powerup = &GetDefs<DefPowerup>()[0];
    PlayerProfile tooHigh, profile;
    tooHigh.powerups.SetLevel(powerup, 99);
    Read(profile, Write(tooHigh));
    EXPECT_EQ(profile.powerups.GetLevel(powerup), 9);
}

TEST_F(PlayerProfileTest, TheAgeIsAskedUntilItIsKnown)
{
    // 0 means that there is no answer yet, so this has to be checked before the age is written.
    EXPECT_EQ(ReadAgeGate(), 0);
    WriteAgeGate(13);
    EXPECT_EQ(ReadAgeGate(), 13);
    // Fixes the format of the file itself: four bytes with the lowest first, so 13 is followed by
    // three zeros. A change of size or byte order would make ages that are already stored
    // unreadable, even if reading and writing still agreed with each other.
    EXPECT_EQ(*FileSystem::GetInstance().Load("agegate.dat", Saves),
              (FileBytes{std::byte(13), std::byte(0), std::byte(0), std::byte(0)}));
}

// Switches between two accounts and checks that the coins earned by the first neither follow to
// the second nor get lost. The first name contains path characters and must still lead back to the
// same game at the end.
TEST_F(PlayerProfileTest, EachCloudAccountHasItsOwnGame)
{
    Cloud& account = *cloud;
    // Asks for the profile on each call instead of keeping a reference, so it stays right after a
    // restart and after a change of account.
    const auto getCoins = [] { return GetProfile()->wallet.Get(Currency::Coins); };
    account.name = "../ana";
    // A new account name takes effect when time passes, so this has to come before the coins are
    // added; otherwise they would go to the game that was open before.
    PassTime(1);
    GetProfile()->wallet.Add(Currency::Coins, 70, EarnReason::EndRace);
    account.name = ""; // without a connection, the game continues
    // The coins must be in the saved game before the restart, or the check after it would find
    // only those of a new player.
    GetProfile()->RequestSave();
    PassTime(1);
    Start();
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers + 70);

    account.name = "ben";
    PassTime(1);
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers);
    // Has to be checked before the restart that follows, after which the game belongs to the new
    // account.
    EXPECT_TRUE(GetProfile()->HasCloudUserChanged());
    Start();
    EXPECT_EQ(GetProfile()->GetUserId(), "ben");

    account.name = "../ana";
    // This time there is no restart: letting time pass is enough to bring back the first account's
    // game with its 70 extra coins.
    PassTime(1);
    EXPECT_EQ(getCoins(), CoinsOfNewPlayers + 70);

    GetProfile()->Load(0); // the cloud doesn't answer
    // Loading starts a new wait for the cloud. After 9 it is still going on; the next 2 make 11 in
    // all, and by then the profile has given up and carries on without the cloud.
    GetProfile()->Update(9, Noon);
    EXPECT_FALSE(GetProfile()->IsCloudFinished());
    GetProfile()->Update(2, Noon);
    EXPECT_EQ(GetProfile()->GetCloudState(), SaveRecord::CloudState::Unavailable);
}

TEST_F(PlayerProfileTest, SyncsTheLastSaveThroughTheCloud)
{
    using State = SaveRecord::CloudState;
    cloud->name = "ana";
    cloud->isAnswering = true;
    // Asks for a save and then drives saving and cloud by hand until the exchange is done. Each
    // stage below calls it after its changes.
    const auto synchronise = []
    {
        GetProfile()->RequestSave();
        // The first round runs in any case, because the state may still be Done from the exchange
        // before. After 1000 rounds the loop gives up, so a cloud that hangs leads to a failed
        // check instead of a test that doesn't end.
        for (int i = 0; i == 0 || (i < 1000 && GetProfile()->GetCloudState() != State::Done); ++i)
        {
            // Passing no time lets the profile take its next step without adding to the time
            // played. The short sleep at the end of the round leaves other threads time to get on
            // with their work.
            PassTime(0);
            GetProfile()->FinishSaving();
            GetWorkerPool().RunQueued();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(GetProfile()->GetCloudState(), State::Done);
    };
    GetProfile()->wallet.Add(Currency::Coins, 300, EarnReason::EndRace);
    synchronise();
    EXPECT_EQ(cloud->writes, 1);
    Start();
    PassTime(0);
    EXPECT_EQ(cloud->writes, 1) << "it is the same save";

    // The player restores his files from an old backup
    const FileBytes backup = *FileSystem::GetInstance().Load(GetProfileFileName(0), Saves);
    // The backup has just been taken with 300 extra coins. The additional play time and 40 more
    // coins make the next save the later one, which the cloud then holds when the old file comes
    // back.
    GetProfile()->Update(100, Noon);
    GetProfile()->wallet.Add(Currency::Coins, 40, EarnReason::EndRace);
    synchronise();
    FileSystem::GetInstance().Save(GetProfileFileName(0), std::span<const std::byte>(backup), Saves);
    // Replacing the file doesn't change the profile in memory, so it has to be loaded again. The
    // exchange must then bring back 300 + 40 = 340 extra coins from the cloud, not spread the
    // older 300.
    GetProfile()->Load(0);
    synchronise();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 340);

    // Another device that has never seen this game starts its own
    for (const char* ending : {"", ".last"})
        FileSystem::GetInstance().Delete(GetProfileFileName(0) + ending, Saves);
    // With both files gone, loading starts a new game. After the exchange it has the 340 extra
    // coins from the cloud and also the 90 HC bought here, 100 with the 10 that were there before.
    // So the two games are merged, and neither simply replaces the other.
    GetProfile()->Load(0);
    GetProfile()->wallet.Add(Currency::HC, 90, EarnReason::PurchaseIap);
    synchronise();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers + 340);
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::HC), 100);

    // A new game in a slot replaces the old one on all devices
    GetProfile()->NewProfile();
    // The cloud still holds 340 extra coins at this point. Merging by the larger number would
    // bring them back, so a game that was started anew on purpose must be told apart from one
    // whose files are missing.
    synchronise();
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);

    const JsonPtr newer = ParseJson(R"({"user_profile": {"save_version": 66, "currencies": {"coins": 5000}}})", "test");
    cloud->record = EncodeCloudData(WriteJson(newer.get()).View());
    // Counted right before the exchange, because the earlier stages have written a number of times
    // already. The exchange must still come to an end, report the conflict and leave both sides
    // alone: the 5000 coins are not taken over.
    const int writes = cloud->writes;
    synchronise();
    EXPECT_TRUE(GetProfile()->HasCloudVersionConflict());
    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), CoinsOfNewPlayers);
    EXPECT_EQ(cloud->writes, writes) << "what a newer version wrote stays";
}

TEST_F(PlayerProfileTest, MergingFollowsPrestigeThenTheLargerNumber)
{
    struct Case
    {
        int prestige, otherPrestige;
        int coins, otherCoins, expected;
    };
    // With equal prestige the larger amount wins, whichever side has it. Otherwise the side with
    // more prestige wins even with fewer coins: in the third case the other profile has prestige
    // 1, so its 80 replace 100.
    for (const Case& each : {Case{0, 0, 100, 80, 100}, {0, 0, 80, 100, 100}, {0, 1, 100, 80, 80}, {1, 0, 80, 100, 80}})
    {
        PlayerProfile profile, other;
        profile.story.SetPrestige(each.prestige);
        other.story.SetPrestige(each.otherPrestige);
        profile.wallet.Add(Currency::Coins, each.coins, EarnReason::EndRace);
        other.wallet.Add(Currency::Coins, each.otherCoins, EarnReason::EndRace);
        // The answer is true even in the first case, where the coins stay as they are; it doesn't
        // tell whether this amount has changed.
        EXPECT_TRUE(profile.Merge(other));
        EXPECT_EQ(profile.wallet.Get(Currency::Coins), each.expected) << each.prestige << each.otherPrestige;
    }

    // Best points belong to their laboratory.
    for (const auto& [lab, points, expected] : {std::tuple{2, 900, 900}, {2, 300, 500}, {3, 100, 100}, {1, 900, 500}})
    {
        // In the same laboratory, 2, the larger points win: 900 replaces 500, 300 doesn't. A later
        // laboratory brings its own points, even if they are only 100, and an earlier one changes
        // nothing, even with 900.
        PlayerProfile profile, other;
        profile.story.labIndex = 2;
        profile.story.bestPoints = 500;
        other.story.labIndex = lab;
        other.story.bestPoints = points;
        // Its own time is passed back in, so only the time played grows. The case with 300 points
        // shows that a longer play time alone doesn't decide.
        other.Update(100, other.Now()); // played for longer
        profile.Merge(other);
        EXPECT_EQ(profile.story.bestPoints, expected) << lab;
    }

    const DefEvent* spring = &GetDefs<DefEvent>()[0];
    PlayerProfile profile, other;
    profile.seasons.AddMissionProgress(spring, 0, 5, 5);
    other.seasons.AddMissionProgress(spring, 0, 1, 5);
    // Score and time are merged separately: the better score is on one side, the larger time on
    // the other, and the merged profile must have the 95 although it came with the lower score.
    profile.bossRush.RaiseScore(10, 0);
    other.bossRush.RaiseScore(9, 95);
    other.powerups.SetLevel(&GetDefs<DefPowerup>()[3], 2);
    profile.Merge(other);
    EXPECT_EQ(profile.seasons.GetMission(spring, 0).state, SeasonMissionProgress::State::Completed);
    EXPECT_EQ(profile.bossRush.bestTime, 95);
    EXPECT_EQ(profile.powerups.GetLevel(&GetDefs<DefPowerup>()[3]), 2);
    // Merging a profile with itself must report false, unlike the merges of different profiles
    // above.
    EXPECT_FALSE(profile.Merge(profile));
}

// All differences between two saved games, by path
void FindDifferences(const json_t* value, const json_t* other, const std::string& path, std::set<std::string>& found)
{
    // Equal parts end here with everything below them, so only paths that lead to a difference are
    // followed. A missing counterpart arrives as null, which is not equal to anything.
    if (json_equal(value, other))
        return;
    if (json_is_object(value) && json_is_object(other))
    {
        const char* name;
        json_t* member;
        // Walks the members of the first game only, so the game expected to have all the values
        // goes first. Names are joined with points, as in "energy_time.h". Elements of an array
        // keep the path of the array, so differences in several elements give one entry. The cast
        // is needed for the macro; nothing is changed.
        json_object_foreach(const_cast<json_t*>(value), name, member)
            FindDifferences(member, json_object_get(other, name), path.empty() ? name : path + "." + name, found);
    }
    else if (json_is_array(value) && json_array_size(value) == json_array_size(other))
        for (size_t i = 0; i < json_array_size(value); ++i)
            FindDifferences(json_array_get(value, i), json_array_get(other, i), path, found);
    else
        found.insert(path);
}

// Merges a full game into a new profile and collects what is still different. The result must be
// exactly the list below: a new field that merging forgets appears as an extra path, and a local
// one that gets copied is missing. A new field therefore has to be merged or listed here.
TEST_F(PlayerProfileTest, MergingCopiesAllButLocalFields)
{
    FillProfile(*GetProfile());
    const JsonPtr game = ParseJson(Write(*GetProfile()).View(), "test");
    int counter = 100;
    ChangeAll(game.get(), counter);
    ChangeAll(game.get(), counter); // all switches have their old values again
    const std::set<std::string> local{
        // what the copy itself is, and the device
        "save_guid",
        "local_guid",
        "save_version",
        "clear_counter",
        "country_code",
        "debug_control_schemes",
        // values that depend on the day, energy and reminders
        "current_day",
        "auto_increment_day",
        "game_session",
        "energy",
        "energy_time.h",
        "energy_time.l",
        "shop_items_info",
        "total_purchases",
        "current_ad_set",
        "interstitial_counters.counter",
        "game_mode_uis.game_mode",
        "notification_prompt_last_time_shown.h",
        "notification_prompt_last_time_shown.l",
        "notification_prompt_times_shown",
        "remember_upgrade_play_counter",
        "runs_btw_xp_level_up",
        // random values
        "random_bags",
        "factory_events_random_bag",
        "missions_random_bag",
        "last_random_hero_skin",
        "last_random_jetpack_skin",
        "badges_upgrades.gemology_counter",
        "badges_upgrades.gemology_target",
    };
    // Runs both ways of merging: with 0 the two profiles have equal prestige, with 1 the full game
    // leads. The fields left out must be the same in both.
    for (const int prestige : {0, 1})
    {
        json_object_set_new(game.get(), "prestige", json_integer(prestige));
        PlayerProfile full, fresh;
        // Both profiles get the same time before reading and merging, so that values taken from
        // the clock don't count as differences.
        for (PlayerProfile* profile : {&full, &fresh})
            profile->Update(0, Noon);
        Read(full, WriteJson(game.get()).View());
        // Stops the test if nothing was merged, as the comparison would then list nearly every
        // field.
        ASSERT_TRUE(fresh.Merge(full));
        std::set<std::string> missing;
        // The parsed games are temporaries that live until the end of this call, which is long
        // enough because only paths are kept, as copies.
        FindDifferences(ParseJson(Write(full).View(), "test").get(), ParseJson(Write(fresh).View(), "test").get(), "",
                        missing);
        EXPECT_THAT(missing, testing::ContainerEq(local)) << prestige;
    }
}
