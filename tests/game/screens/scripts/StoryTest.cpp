#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(Story, GivesItsPresentOnceHoweverOftenItIsContinued)
{
    const auto getCoins = [] { return GetProfile()->wallet.Get(Currency::Coins); };
    const auto hearIt = []
    {
        GameCommandRunner& runner = *GameCommandRunner::GetInstance();
        runner.StartScript(*GetDefs<DefSeqTrigger>().FindById("first_return"));
        ASSERT_TRUE(runner.IsRunning());
        while (runner.IsRunning())
            runner.Skip();
        EXPECT_EQ(GetProfile()->GetCheckpoint()->GetId(), "on_his_own");
    };
    Play({{0, [&]
           {
               const auto before = getCoins();
               hearIt();
               const auto after = getCoins();
               EXPECT_GT(after, before);
               hearIt();
               EXPECT_EQ(getCoins(), after);
           }}});
}

// A script points at a door in the drawer, then waits for a player who is busy elsewhere.
TEST(Story, KeepsWhatItPointsAtInSightButNobodyInTheGear)
{
    const auto start = [](const char* script)
    { GameCommandRunner::GetInstance()->Start(*GetDefs<DefAppCommandSeq>().FindById(script), nullptr); };
    const auto isDrawerOpen = []
    { return ScreenFlow::GetInstance().GetLayout(CanvasMain)->FindDescendant("drawer")->IsVisible(); };
    Play({{0, [&] { start("door_garage"); }},
          {140, [] { Screens().HandleBackKey(); }}, // the hint has settled
          {200,
           [&]
           {
               EXPECT_TRUE(isDrawerOpen());
               FindVisibleButton(BarEffects, "skip")->Click();
           }},
          {230, [] { Screens().HandleBackKey(); }},
          {290,
           [&]
           {
               EXPECT_FALSE(isDrawerOpen());
               Screens().Open(PopupJetpack);
               start("door_missions");
           }},
          {380, [] { Screens().HandleBackKey(); }},
          {450, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupJetpack)); }}});
}

TEST(Story, LetsGoOfThePlayerWhoSkipsAHintWithOneHandAndFollowsItWithTheOther)
{
    Play({{0,
           [] {
               GameCommandRunner::GetInstance()->Start(*GetDefs<DefAppCommandSeq>().FindById("door_missions"), nullptr);
           }},
          {140, [] { FindVisibleButton(BarEffects, "skip")->Click(); }},
          {141, [] { Press(CanvasMain, "button_missions"); }},
          {200, [] { EXPECT_FALSE(UserInterfaceManager::GetInstance().GetInputRestriction()); }}});
}
