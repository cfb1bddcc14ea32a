/*
 * Follows missions from progress to claim, reward and level-up, and checks the strip that
 * announces them. Progress goes in through MissionsService, claims go through the mission screen,
 * and the outcome is read from the profile, the RewardQueue and the elements on screen. Tests of
 * claims have to take the queued rewards before they look at the final state. Tests of the strip
 * change the run or the page around it and check whether it is shown, waits or comes back.
 */
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MissionPanel.h"
#include "game/screens/menu/MainBarScreen.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Index of both the mission slot and its reward tier. The claim events carry the same number as
// the text "2", so the two have to change together.
constexpr int Hard = 2;
}

TEST(Missions, GiveTheirRewardThenEachNewLevelAndThenWayToTheNext)
{
    constexpr int End = FrameOfOpenMenu + 900;
    std::vector<RewardSource> shown;
    const DefMission* claimed = nullptr;
    // Serves only for comparing addresses and is never dereferenced, since its bundle may have
    // left the queue by then.
    const RewardBundle* last = nullptr;

    const FailForMissingNames check;
    GameRun().Play(
        End,
        [&](int frame)
        {
            if (frame < FrameOfOpenMenu)
                return;
            GameScreenManager& screens = GameScreenManager::GetInstance();
            PlayerProfile& profile = *GetProfile();
            // Refers to the slot and not to its mission, so it sees the new mission that comes
            // after the claim. That's why the old one is kept apart in claimed.
            const MissionSlot& slot = profile.missions.slots[Hard];
            if (frame == FrameOfOpenMenu)
            {
                // GetThreshold(2) takes the profile from level 1 to level 3, hence the two LevelUp
                // bundles expected at the end. It is set before the claim that pays it.
                GetMetaTables()->dailyMissionTiers[Hard].xp = {Experience::GetThreshold(2)}; // enough for two levels
                claimed = slot.mission.Get();
                screens.Open(CanvasMission);
            }
            else if (frame == FrameOfOpenMenu + 30)
                SendEvent(CanvasMission, "claim_pressed", "2"); // nothing to claim yet
            else if (frame == FrameOfOpenMenu + 40)
            {
                // The claim sent at +30 came before any progress and must not have counted. The
                // progress added now is what the claims at +50 and +52 need.
                EXPECT_EQ(profile.missions.claims[Hard], 0);
                MissionsService::GetInstance()->AddProgress(Hard, 1000);
            }
            else if (frame == FrameOfOpenMenu + 50 || frame == FrameOfOpenMenu + 52)
                SendEvent(CanvasMission, "claim_pressed", "2");
            // The first bundle counts only while the reward popup is open or pending, because the
            // queue may hold it while something else is on screen.
            const RewardBundle* bundle = RewardQueue::GetInstance()->GetFirst();
            if (bundle && screens.IsOpenOrPending(PopupReward))
            {
                // A bundle stays first for many frames; exchange stores it and returns the one
                // before, so each is noted once, when it changes. The two level-ups count as two
                // because their addresses differ.
                if (std::exchange(last, bundle) != bundle)
                    shown.push_back(bundle->source);
                // Presses once every ten frames and not on each one, which leaves the popup time
                // between presses.
                if (frame % 10 == 0)
                    SendEvent(PopupReward, "reward_pressed");
            }
            if (frame == End)
            {
                // Two claims were sent, two frames apart, and only one may count.
                EXPECT_EQ(profile.missions.claims[Hard], 1);
                EXPECT_TRUE(slot.mission);
                EXPECT_NE(slot.mission, claimed);
                EXPECT_EQ(slot.state, MissionSlot::State::InProgress);
                EXPECT_EQ(profile.experience.GetLevel(), 3);
                EXPECT_EQ(profile.experience.Get(true), profile.experience.Get()) << "the bar has shown all of it";
                // No input lock may remain once the rewards are over, or the player would be stuck
                // on the screen.
                EXPECT_FALSE(UserInterfaceManager::GetInstance().GetInputRestriction());
            }
        });
    EXPECT_EQ(shown, (std::vector{RewardSource::Mission, RewardSource::LevelUp, RewardSource::LevelUp}));
}

TEST(Missions, CanBeClaimedOneAfterTheOther)
{
    // The slots share one button id, so the button is looked up anew at each call, and the touch
    // goes to that very button instead of to a name.
    const auto claimNext = [] // the first one that can be claimed
    {
        const ComponentButton* button = FindVisibleButton(CanvasMission, "button_claim");
        ASSERT_TRUE(button);
        for (const App::TouchPhase phase : {App::TouchPhase::Began, App::TouchPhase::Ended})
            Touch(phase, *button);
    };
    MenuScript script{{0,
                       []
                       {
                           // Slots 0 and 1 are both complete before the screen opens, so two
                           // claims are waiting when it appears.
                           for (int slot = 0; slot < 2; ++slot)
                               MissionsService::GetInstance()->AddProgress(slot, 1000);
                           Screens().Open(CanvasMission);
                       }},
                      {60, claimNext},
                      {70, []
                       {
                           const ComponentButton* next = FindVisibleButton(CanvasMission, "button_claim");
                           ASSERT_TRUE(next);
                           // With slot 0 claimed, the first visible claim button must belong to
                           // slot 1, whose number it carries as text in userData.
                           EXPECT_EQ(next->userData->View(), "1") << "the first one shows that it's claimed";
                       }}};
    // Takes the rewards of the first claim between 90 and 240. No popup may be left at 240, since
    // it would cover the button that is claimed at 245.
    TakeRewards(script, 90, 240);
    script[240] = [] { EXPECT_FALSE(Screens().HasOpen(ScreenKind::Popup)); };
    script[245] = claimNext;
    script[255] = [] { EXPECT_EQ(GetProfile()->missions.claims[1], 1); };
    Play(script);
}

TEST(Missions, LetTheBarGoOnToTheLevelThatTheWheelHasShown)
{
    MenuScript script{{0,
                       []
                       {
                           // One threshold is worth one level, so the profile goes from 1 to 2 and
                           // the wheel has a single level to show.
                           GetMetaTables()->dailyMissionTiers[Hard].xp = {Experience::GetThreshold(1)};
                           MissionsService::GetInstance()->AddProgress(Hard, 1000);
                           Screens().Open(CanvasMission);
                       }},
                      {60, [] { SendEvent(CanvasMission, "claim_pressed", "2"); }}};
    TakeRewards(script, 90, 500);
    script[700] = []
    {
        // GetLevel(true) is the level that the bar shows, which may lag behind the real one. The
        // rewards are taken by 500, so the bar has 200 frames to catch up.
        EXPECT_EQ(GetProfile()->experience.GetLevel(true), 2);
        EXPECT_TRUE(Screens().Find<MainBarScreen>()->IsXpAnimationDone());
    };
    Play(script);
}

TEST(Missions, AreToldWhenARunBeginsAndWhenTheyAreComplete)
{
    // Counted from the menu's opening, the recap begins at +5, the first name is checked at +85
    // and the second at +175, and the recap is over at +335. The run itself ends at +395. Each
    // value builds on the one before, so changing one moves all that follow.
    constexpr int RecapBegins = FrameOfOpenMenu + 5;
    constexpr int FirstShown = RecapBegins + 80;
    constexpr int SecondShown = FirstShown + 90;
    constexpr int RecapIsOver = SecondShown + 160;

    const auto find = [](const char* id) { return GetDefs<DefMission>().FindById(id); };
    const auto expectShown = [&](const char* id)
    {
        // The cast gives null when the element is missing or isn't a text, hence the ASSERT before
        // it's used.
        const auto* name =
            GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(BarMessage, "mission_name"));
        ASSERT_TRUE(name);
        EXPECT_EQ(AsciiString(name->GetText()), GetGameText(find(id)->title));
    };
    GameRun().Play(RecapIsOver + 60,
                   [&](int frame)
                   {
                       if (frame < FrameOfOpenMenu)
                           return;
                       MissionsService& missions = *MissionsService::GetInstance();
                       switch (frame)
                       {
                       case FrameOfOpenMenu:
                           // The missions are forced before BeginRun so that the recap works with
                           // these three. It must pass over slot 1, which is why the second name
                           // expected is that of slot 2.
                           missions.ForceMission(0, find("pop_gloves"));
                           missions.ForceMission(1, find("upgrade_jetpack")); // nothing for a run
                           missions.ForceMission(2, find("collect_coins"));
                           missions.BeginRun({});
                           break;
                       case RecapBegins: GameScreenManager::GetInstance().Find<MissionPanel>()->StartRecap(); break;
                       case FirstShown: expectShown("pop_gloves"); break;
                       case SecondShown: expectShown("collect_coins"); break;
                       case RecapIsOver:
                           // The popup opens before the progress is added, so the news has to
                           // wait: at +365 the strip still holds the recap's last name, and only
                           // after the popup closes does it change, by +395.
                           Screens().Open(PopupCredits);
                           missions.AddProgress(0, 1);
                           missions.AddProgress(1, 1000);
                           break;
                       case RecapIsOver + 30:
                           expectShown("collect_coins"); // a box has its buttons where the strip would be
                           Screens().Close(PopupCredits);
                           break;
                       case RecapIsOver + 60: expectShown("upgrade_jetpack"); break;
                       }
                   });
}

namespace
{
// Needs the element to exist and to be a text, since the result of the cast isn't checked.
bool IsStripShown()
{
    return GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(BarMessage, "mission_name"))->IsShown();
}
}

TEST(Missions, AreShownAgainWhenTheStripWasCutOffBeforeTheyWereDone)
{
    Play({{0, [] { MissionsService::GetInstance()->AddProgress(Hard, 1000); }},
          {30,
           []
           {
               EXPECT_TRUE(IsStripShown());
               // Beginning a run while the strip is up cuts it off. It must be hidden at 60, and
               // ending the run must bring it back by 90 without any new progress.
               MissionsService::GetInstance()->BeginRun({});
           }},
          {60,
           []
           {
               EXPECT_FALSE(IsStripShown());
               MissionsService::GetInstance()->EndRun();
           }},
          {90, [] { EXPECT_TRUE(IsStripShown()); }}});
}

TEST(Missions, KeepTheirStripOffPagesWithButtonsInItsPlace)
{
    Play({{0, [] { Screens().Open(CanvasEndless); }},
          {40, [] { MissionsService::GetInstance()->AddProgress(Hard, 1); }},
          {80,
           []
           {
               EXPECT_FALSE(IsStripShown());
               // Nothing is added after this point, so the strip seen at 120 can only be the one
               // held back on the endless page.
               Screens().Open(CanvasMain);
           }},
          {120, [] { EXPECT_TRUE(IsStripShown()); }}});
}

TEST(Missions, TakeTheirStripAwayEvenWhileItArrives)
{
    // Fires the strip's triggers directly, with no mission behind them. The way out comes just
    // three frames after the way in, while the strip is still arriving, and must win all the same.
    const auto fire = [](const char* trigger) { ScreenFlow::GetInstance().FireTrigger(BarMessage, trigger); };
    Play({{0, [&] { fire("play_mission_in"); }},
          {3,
           [&]
           {
               EXPECT_TRUE(IsStripShown());
               fire("play_mission_out");
           }},
          {60, [&] { EXPECT_FALSE(IsStripShown()); }}});
}

TEST(Missions, LeadToTheSeasonWhileOneIsOn)
{
    GameRun run;
    // Written into the run before it is played, so the event is there from the start of the game.
    run.Write("json/events.json", R"({"events": [{"id": "week", "name": "PLAY", "description": "PLAY",
                                      "start_time": {"h": 0, "l": 1}, "end_time": {"h": 1, "l": 0}}]})");
    // Holds the function and not its result, so each screens() call fetches the manager only when
    // a step runs and not before the game has started.
    GameScreenManager& (*const screens)() = GameScreenManager::GetInstance;
    Play({{0, [&] { screens().Open(CanvasMission); }},
          {30, [] { Press(CanvasMission, "tab_seasons"); }}, // locked like the factory
          {60,
           [&]
           {
               // The press at 30 must have led nowhere. Now the section is unlocked and the
               // mission screen is left, so that its next opening at 90 sees the change.
               EXPECT_TRUE(screens().IsOpenOrPending(CanvasMission));
               GetProfile()->isOnboardingFinished = true;
               GetProfile()->sections.SetUnlocked(GameSection::Factory, true);
               screens().Open(CanvasMain);
           }},
          {90, [&] { screens().Open(CanvasMission); }},
          {120, [] { Press(CanvasMission, "tab_seasons"); }},
          {150, [&] { EXPECT_TRUE(screens().IsOpenOrPending(CanvasEvents)); }}},
         std::move(run));
}
