/*
 * Checks how missions are chosen, counted, completed, kept and saved, both the daily ones and
 * those of a season. Each of the three slots in the profile stands for a difficulty. Update fills
 * the slots and does the saving, while the Report calls add progress to missions whose terms fit
 * the run that BeginRun announced. The tests put made-up missions into a slot with Give or
 * ForceMission, report something and read the slot. Slots and clock belong to the profile, so the
 * tests change them there directly.
 */
#include "game/gameplay/missions/MissionsService.h"

#include "engine/core/Format.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefTag.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Seasons.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <functional>

using namespace Tavrel;
using State = MissionSlot::State;

namespace
{
// These serve both as the number of the slot and as the place of the tier in a mission's
// difficulties.
constexpr int Easy = 0;
constexpr int Medium = 1;
constexpr int64_t Day = 86400;

class MissionsServiceTest : public testing::Test
{
protected:
    // Starts with the onboarding behind the player and the clock at day 100, which the dates in
    // the season test rely on.
    MissionsServiceTest()
    {
        GetProfile()->isOnboardingFinished = true;
        GetProfile()->Update(0, 100 * Day);
    }
    // Gives the player an easy mission with these terms, to be met twice
    void Give(const AsciiString& terms)
    {
        // Each call makes a new record, so missions given earlier keep their terms.
        const AsciiString id = Format("test_{0}", ++given);
        AddRecords("missions", Format(R"({"missions": [{"id": "{0}", {1}, "difficulties": [
                                          {"enabled": true, "progress_required": 2, "time": 20}]}]})",
                                      id, terms));
        // The mission goes straight into the slot, whatever was there, without being chosen. Only
        // the first tier is enabled, which is the easy one.
        service.ForceMission(Easy, GetDefs<DefMission>().FindById(id));
    }
    static MissionSlot& Slot(int slot) { return GetProfile()->missions.slots[size_t(slot)]; }

    template <typename Record>
    static const Record* Find(const char* id)
    {
        return GetDefs<Record>().FindById(id);
    }
    template <typename Record>
    static AsciiString GuidOf(const char* id)
    {
        // The record is used without a check, so the id must exist.
        return Find<Record>(id)->GetGuid().ToString();
    }

    // Members are built in this order and destroyed in reverse, so the game is there for as long
    // as the service.
    TestGame game;
    MissionsService service;
    int given = 0;
};
}

TEST_F(MissionsServiceTest, FindsAMissionForEachDifficultyThatThePlayerCanDo)
{
    // A single choice could fit by chance. Forty rounds of three slots look at 120 of them.
    for (int round = 0; round < 40; ++round)
    {
        service.Update();
        for (int slot = 0; slot < 3; ++slot)
        {
            const DefMission* mission = Slot(slot).mission.Get();
            ASSERT_TRUE(mission);
            EXPECT_TRUE(mission->tiers[size_t(slot)].isEnabled) << mission->GetId();
            EXPECT_NE(mission->type, MissionType::UpgradePowerup) << "the player has none";
            Slot(slot).state = State::Claimed; // the next update replaces it
        }
    }
}

TEST_F(MissionsServiceTest, KeepsTheSecondMissionForItsTurn)
{
    // The list of missions is empty because only the setting beside it is to change.
    AddRecords("missions", Format(R"({"forced_second_mission": "{0}", "missions": []})",
                                  GetDefs<DefMission>()[0].GetGuid().ToString()));
    for (int round = 0; round < 40; ++round)
    {
        // With no claims the slot gets some mission, and with one claim it is the turn of the
        // forced one. The other slots are refilled in the first of these updates, so they have to
        // leave that mission out before it is in use.
        for (const int claims : {0, 1})
        {
            GetProfile()->missions.claims[Easy] = claims;
            Slot(Easy).state = State::Claimed;
            service.Update();
        }
        EXPECT_EQ(Slot(Easy).mission.Get(), &GetDefs<DefMission>()[0]);
        for (const int other : {1, 2})
        {
            EXPECT_NE(Slot(other).mission.Get(), Slot(Easy).mission.Get()) << "twice at once";
            Slot(other).state = State::Claimed;
        }
    }
}

TEST_F(MissionsServiceTest, CountsWhatFitsAMissionsTerms)
{
    // The first mode has no play mode of its own and the second is a challenge. Most missions that
    // count in the first do not count in the second.
    AddRecords("game_modes", R"({"game_modes": [{"id": "dodge"}, {"id": "duel", "play_mode": "challenge"}]})");
    AddRecords("custom_events", R"({"custom_events": [{"id": "splash"}, {"id": "drip"}]})");
    const auto* osric = Find<DefHeroSkin>("osric");
    const MissionRun lab;
    const MissionRun bossRush{.isBossRush = true};
    const MissionRun arcade{.gameMode = Find<DefGameMode>("dodge")};
    const MissionRun challenge{.gameMode = Find<DefGameMode>("duel")};

    const auto revive = [&] { service.ReportEvent(MissionType::Revive); };
    // Nine are reported but the mission needs two, so the progress stops at 2.
    const auto reviveOften = [&] { service.ReportEvent(MissionType::Revive, 9); };
    const auto popAll = [&]
    {
        // Destroys one of each entity. A filter for a single entity gives 1, and without a filter
        // the count stops at the 2 that are needed.
        for (const DefEntity& entity : GetDefs<DefEntity>())
            service.ReportEntityDestroyed(entity);
    };
    const auto pickAll = [&]
    {
        for (const DefEntity& entity : GetDefs<DefEntity>())
            service.ReportItemPicked(entity);
    };
    const auto flyForAMinute = [&]
    {
        // The reported time climbs from 0 to 59 without a break. It passes the tier's 20 seconds
        // once and counts once, not again at 40.
        for (int second = 0; second < 60; ++second)
            service.ReportNoDamageTime(float(second));
    };
    const auto score = [&]
    {
        // Two results on either side of the step from 19 to 20, of which just one is to count.
        for (const int points : {19, 20})
            service.ReportArcadePoints(points);
    };
    const auto playInBothSkins = [&]
    {
        for (const DefHeroSkin* skin : {osric, Find<DefHeroSkin>("telmo")})
            service.ReportArcadeRun(arcade.gameMode, skin);
    };
    const auto splashAndDrip = [&]
    {
        for (const char* event : {"splash", "drip"})
            service.ReportCustomEvent(Find<DefCustomEvent>(event));
    };
    const auto beatTwoLabs = [&]
    {
        for (const int number : {1, 2})
            service.ReportLabCompleted(number);
    };

    // The filter names only the first entity of all that are loaded.
    const AsciiString one =
        Format(R"("entities_filter": [{"value": "{0}"}])", GetDefs<DefEntity>()[0].GetGuid().ToString());
    const AsciiString osricInDodge =
        Format(R"("game_mode": "{0}", "hero_skin": "{1}")", GuidOf<DefGameMode>("dodge"), GuidOf<DefHeroSkin>("osric"));
    const AsciiString splash = Format(R"("custom_event": "{0}")", GuidOf<DefCustomEvent>("splash"));
    // The terms follow a comma in the mission's JSON, so there has to be at least one member even
    // when nothing is to be narrowed.
    const AsciiString any = R"("gameplay_related": true)";
    const struct
    {
        const char* type;
        AsciiString terms;
        // Only a reference, so the runs above must live as long as the table.
        const MissionRun& run;
        std::function<void()> play;
        int progress;
    } cases[] = {
        {"revive", any, lab, revive, 1},
        {"revive", any, lab, reviveOften, 2},
        {"revive", any, arcade, revive, 1},
        {"revive", any, challenge, revive, 0},
        {"revive", any, bossRush, revive, 0},
        {"watch_ads", any, lab, revive, 0},
        {"destroy_entities", one, lab, popAll, 1},
        {"destroy_entities", any, lab, popAll, 2},
        {"destroy_entities", any, arcade, popAll, 0},
        {"pick_item", one, arcade, pickAll, 1},
        {"avoid_damage", any, lab, flyForAMinute, 1},
        {"avoid_damage", any, arcade, flyForAMinute, 0},
        {"score_arcade_points", any, arcade, score, 1},
        {"play_runs_arcade_with_skin", osricInDodge, arcade, playInBothSkins, 1},
        {"custom_event", splash, lab, splashAndDrip, 1},
        {"complete_lab", R"("story_lab": 2)", lab, beatTwoLabs, 1},
    };
    for (const auto& [type, terms, run, play, progress] : cases)
    {
        Give(Format(R"("type": "{0}", {1})", type, terms));
        service.BeginRun(run);
        play();
        // Read before the run ends, so this is what the reports alone have added. One mission is
        // given for each case, so the number in the message counts the cases from 1.
        EXPECT_EQ(Slot(Easy).progress, progress) << type << " in case " << given;
        service.EndRun();
    }
}

TEST_F(MissionsServiceTest, CompletesAMissionOnceAndTellsTheOthers)
{
    // Fills all slots first, so that the missions put in by hand are not up against empty slots in
    // the later updates.
    service.Update();
    AddRecords("missions", R"({"missions": [{"id": "busy", "type": "complete_mission", "difficulties": [
                               {}, {"enabled": true, "progress_required": 3}]}]})");
    service.ForceMission(Medium, Find<DefMission>("busy"));
    Give(R"("type": "revive")");
    // Two more than needed, to see that the mission is completed only once.
    for (int i = 0; i < 4; ++i)
        service.ReportEvent(MissionType::Revive);
    EXPECT_EQ(Slot(Easy).state, State::Completed);
    EXPECT_EQ(GetProfile()->missions.totalCompleted, 1);
    // The other mission hears of it in the next update, not during the report. The second update
    // must not count it again.
    EXPECT_EQ(Slot(Medium).progress, 0);
    service.Update();
    service.Update();
    EXPECT_EQ(Slot(Medium).progress, 1);
    EXPECT_EQ(Slot(Easy).state, State::Completed) << "it waits for the player";
}

TEST_F(MissionsServiceTest, KeepsARewardForAMissionThatNobodyCanDoAnyMore)
{
    service.Update();
    Give(R"("type": "play_runs_endless")");
    // Meets the goal at once. A completed mission stays until it is claimed, even if its kind can
    // no longer be played.
    service.ReportEvent(MissionType::PlayRunsEndless, 2);
    service.Update();
    EXPECT_EQ(Slot(Easy).state, State::Completed);
    // The same mission without any progress has nothing to keep, so the update replaces it.
    Give(R"("type": "play_runs_endless")");
    service.Update();
    EXPECT_NE(Slot(Easy).mission->type, MissionType::PlayRunsEndless) << "endless is closed";
}

TEST_F(MissionsServiceTest, BeginsMissionsOfASingleRunAnewAndSavesAfterIt)
{
    service.Update();
    Give(R"("type": "revive", "single_run": true)");
    service.BeginRun({});
    // Emptied so that anything found in it later must come from a new save.
    GetProfile()->missions.savedBag.clear();
    service.ReportEvent(MissionType::Revive);
    service.Update();
    EXPECT_TRUE(GetProfile()->missions.savedBag.empty()) << "nothing is saved during a run";
    service.EndRun();
    service.Update();
    EXPECT_FALSE(GetProfile()->missions.savedBag.empty());
    // The run has ended with 1 of 2, and it is counted although the mission isn't complete.
    EXPECT_EQ(Slot(Easy).runsToComplete, 1);

    Slot(Easy).hasChanged = false; // the menu has shown the progress
    service.BeginRun({});
    EXPECT_EQ(Slot(Easy).progress, 0);
    // Both within one run, as a single run has to reach the goal. The next BeginRun must then
    // leave the progress alone.
    service.ReportEvent(MissionType::Revive, 2);
    service.EndRun();
    service.BeginRun({});
    EXPECT_EQ(Slot(Easy).progress, 2) << "what is complete stays so";
    service.EndRun();
    // The run that completed the mission and the one after it both ended without a claim.
    EXPECT_EQ(Slot(Easy).runsClaimForgotten, 2);
}

TEST_F(MissionsServiceTest, CountsForTheOpenMissionsOfTheSeason)
{
    // The second mission allows arcade modes, which is why a destroyed entity counts below even
    // though a game mode is being played.
    AddRecords("season_missions", R"({"season_missions": [
        {"id": "fall", "type": "revive", "progress_required": 2},
        {"id": "pop", "type": "destroy_entities", "progress_required": 1, "run_in_arcade_mode": true}]})");
    // The season starts half a day before the clock's day 100. That is already its second day, as
    // days change at midnight and not 24 hours after the start. The third entry repeats the first
    // mission, so a revival would show there if it were open too early.
    AddRecords("events",
               Format(R"({"events": [{"id": "spring", "start_time": {"h": 0, "l": {0}},
                                   "end_time": {"h": 1, "l": 0}, "missions": [{"value": {"mission": "{1}"}},
                                   {"value": {"mission": "{2}"}}, {"value": {"mission": "{1}"}}]}]})",
                      100 * Day - Day / 2, GuidOf<DefSeasonMission>("fall"), GuidOf<DefSeasonMission>("pop")));
    PlayerProfile& profile = *GetProfile();
    profile.sections.SetUnlocked(GameSection::Factory, true);
    const DefEvent* season = profile.seasons.GetCurrent();
    ASSERT_TRUE(season);
    ASSERT_EQ(profile.seasons.GetDay(season), 2);

    // Reported outside of any run, and it counts all the same.
    service.ReportEvent(MissionType::Revive);
    service.BeginRun({.gameMode = &GetDefs<DefGameMode>()[0]});
    service.ReportEntityDestroyed(GetDefs<DefEntity>()[0]);
    EXPECT_EQ(profile.seasons.GetMission(season, 0).progress, 1);
    EXPECT_EQ(profile.seasons.GetMission(season, 1).state, SeasonMissionProgress::State::Completed);
    EXPECT_EQ(profile.seasons.GetMission(season, 2).progress, 0) << "it opens tomorrow";
}

TEST_F(MissionsServiceTest, AClockThatWasAheadStopsNoDay)
{
    const auto passTo = [&](int64_t day)
    {
        GetProfile()->Update(0, day * Day);
        service.Update();
        return GetProfile()->missions.day;
    };
    // The day in the profile counts changes and is not the date itself. Going back from 500 to 100
    // leaves it alone, and the step to 101 adds one instead of waiting for day 501.
    const int ahead = passTo(500);
    EXPECT_EQ(passTo(100), ahead);
    EXPECT_EQ(passTo(101), ahead + 1);
}
