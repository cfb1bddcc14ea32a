/*
 * Runs the game for a set number of frames and checks the menu from callbacks that get the frame
 * number, so a test reads as a timeline: act on one frame, look at the result some frames later.
 * Content files are written to the GameRun before Play starts. Profile, screens, inbox and
 * analytics sink come from global accessors, which the callbacks ask anew on each call.
 */
#include "game/profile/AgeGate.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/services/AnalyticsEvent.h"
#include "game/services/Inbox.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{

// Gives the player what story, shop and calendar bring in the end
void ComeFar(PlayerProfile& profile)
{
    for (size_t i = 0; i < GameSectionCount; ++i)
        profile.sections.SetUnlocked(GameSection(i), true);
    for (int slot = 0; slot < 3; ++slot)
        profile.badges.UnlockSlot(slot);
    const DefBadge* badge = GetDefs<DefBadge>().GetNearest(0);
    profile.badges.SetLevel(badge, 0);
    profile.badges.Equip(0, badge, false);
    profile.story.SetPrestige(7);
    profile.energy.Spend(profile.energy.Get());
    profile.calendar.AdvanceDay();
    profile.calendar.ClaimReward(); // otherwise its popup opens by itself
}

void ExpectNoPopupIsShown()
{
    // Rows whose screen doesn't exist are skipped, and screens of other kinds may stay shown.
    // EXPECT doesn't end the loop, so one run names all popups left open.
    for (const ScreenRow& row : GetScreenTable())
        if (const ScreenBase* screen = GameScreenManager::GetInstance().GetScreen(row.id))
            EXPECT_FALSE(screen->IsShown() && row.kind == ScreenKind::Popup) << row.id.GetLayoutName();
}
}

TEST(Menu, OpensAndItsPopupsCloseAndHaveEveryNameThatTheGameUses)
{
    constexpr int FramesForPopup = 8;
    // Row n of the table has the 8 frames from FrameOfOpenMenu + 8 * n: a popup in row 3 opens at
    // +24 and closes at +28. Rows of other kinds let their frames pass. The 30 frames at the end
    // give the last popup time to go.
    const int end = FrameOfOpenMenu + FramesForPopup * int(GetScreenTable().size()) + 30;

    // Needs a name to live until the test ends; a temporary would be gone before Play.
    const FailForMissingNames check;
    GameRun().Play(end,
                   [end](int frame)
                   {
                       // Also keeps the difference below from being negative, which size_t would
                       // turn into a huge place.
                       if (frame < FrameOfOpenMenu)
                           return;
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       if (frame == FrameOfOpenMenu)
                           EXPECT_TRUE(screens.IsIdleAtHome());
                       if (frame == end)
                           ExpectNoPopupIsShown();
                       const auto place = size_t((frame - FrameOfOpenMenu) / FramesForPopup);
                       const int moment = (frame - FrameOfOpenMenu) % FramesForPopup;
                       // In the last 30 frames place is past the table, so its size is checked
                       // before the index is used.
                       if (place >= GetScreenTable().size() || GetScreenTable()[place].kind != ScreenKind::Popup)
                           return;
                       if (moment == 0)
                           screens.Open(GetScreenTable()[place].id);
                       else if (moment == FramesForPopup / 2)
                           screens.Close(GetScreenTable()[place].id);
                   });
}

TEST(Menu, HasEveryNameForPlayersWhoHaveComeFar)
{
    GameRun run;
    run.Write("json/game_properties.json", R"({"prestige": {"enabled": true}})");
    run.Write("json/events.json", R"({"events": [{"id": "week", "name": "PLAY", "description": "PLAY",
                                      "start_time": {"h": 0, "l": 1}, "end_time": {"h": 1, "l": 0}}]})");
    const FailForMissingNames check;
    run.Play(FrameOfOpenMenu + 300,
             [](int frame)
             {
                 PlayerProfile& profile = *GetProfile();
                 // Runs on each frame, so that no popup stays in front of the menu.
                 if (ScreenBase* news = GameScreenManager::GetInstance().GetPopup(); news && news->IsActive())
                     news->Close();
                 if (frame == FrameOfLoadedProfile)
                     ComeFar(profile);
                 if (frame == FrameOfOpenMenu)
                 {
                     EXPECT_TRUE(profile.seasons.GetCurrent());
                     // The 500 are added and then marked as unshown, which leaves the bar
                     // something to catch up with. After 300 frames both readings of the
                     // experience must agree.
                     profile.wallet.Add(Currency::XP, 500, EarnReason::EndRace);
                     profile.wallet.SetUnshown(Currency::XP, 500);
                 }
                 if (frame == FrameOfOpenMenu + 300)
                     EXPECT_EQ(profile.experience.Get(true), profile.experience.Get()) << "the bar has shown all of it";
             });
}

TEST(Menu, ShowsAMessageAndGivesWhatCameWithIt)
{
    int coins = 0;
    int jetpacks = 0;
    GameRun().Play(FrameOfOpenMenu + 40,
                   [&](int frame)
                   {
                       const PlayerProfile& profile = *GetProfile();
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       if (frame == FrameOfOpenMenu)
                       {
                           coins = profile.wallet.Get(Currency::Coins);
                           jetpacks = profile.jetpacks.GetNumUnlocked();
                           // The consumed message must give nothing; if it did, the coins would
                           // rise by 1050 instead of 50.
                           Inbox::GetInstance().Receive(R"([
                               {"consumed": true, "message": {"title": "Old"}, "rewards": {"gold": 1000}},
                               {"message": {"title": "Sorry", "body": "It was us"},
                                "rewards": {"gold": 50, "hc": -5, "jetpack": 3}}])");
                       }
                       else if (frame == FrameOfOpenMenu + 10)
                       {
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupInfo));
                           EXPECT_EQ(profile.wallet.Get(Currency::Coins), coins + 50);
                           // While the message is open, the gold is already there but no jetpack
                           // has been unlocked. PopupReward is due within 30 frames of closing the
                           // message.
                           EXPECT_EQ(profile.jetpacks.GetNumUnlocked(), jetpacks);
                           screens.Close(PopupInfo);
                       }
                       else if (frame == FrameOfOpenMenu + 40)
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupReward));
                   });
}

TEST(Menu, ComesFromTheContentsStartSequenceAlone)
{
    GameRun run;
    // Without commands in open_game and without triggers, the content never asks for the main
    // menu. If code opened it by itself, CanvasMain would turn up during the 300 frames.
    run.Write("json/command_seqs.json", R"({"command_seqs": [{"id": "open_game", "commands": []}]})");
    run.Write("json/seq_triggers.json", R"({"seq_triggers": []})");
    run.Play(300,
             [](int)
             {
                 EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasIntro));
                 EXPECT_FALSE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasMain));
             });
}

TEST(Menu, AsksPlayersFirstWhereSomebodyCountsWhatTheyDo)
{
    AnalyticsSink::Get().onEvent = [](const AsciiString&, std::span<const AnalyticsParam>) {};
    GameRun().Play(FrameOfOpenMenu + 60,
                   [](int frame)
                   {
                       const GameScreenManager& screens = GameScreenManager::GetInstance();
                       if (frame == FrameOfOpenMenu)
                       {
                           // A failed ASSERT leaves just this callback: nothing is clicked, but
                           // the run goes on and the sink is still reset below.
                           ASSERT_TRUE(screens.IsOpenOrPending(CanvasConsent));
                           FindVisibleButton(CanvasConsent, "button_accept")->Click();
                       }
                       else if (frame == FrameOfOpenMenu + 60)
                           EXPECT_TRUE(screens.IsOpenOrPending(CanvasMain) && ReadAgeGate() != 0);
                   });
    // The sink is global, so a listener left here would still be set for later tests in the same
    // process.
    AnalyticsSink::Get().onEvent = nullptr;
}

TEST(Menu, KeepsLockedDoorsShut)
{
    // The missions button must lead nowhere within 30 frames. The jetpack button must then open
    // its popup, which shows that taps do arrive and the first check doesn't pass merely because
    // the menu is dead.
    Play({{0, [] { Tap(CanvasMain, "button_missions"); }},
          {30,
           []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(CanvasMission));
               Tap(CanvasMain, "button_jetpack");
           }},
          {60, [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupJetpack)); }}});
}
