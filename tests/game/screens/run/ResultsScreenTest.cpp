#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Closes the rewards of new levels.
void TakeRewards()
{
    if (GameScreenManager::GetInstance().IsOpenOrPending(PopupReward))
        for (const char* name : {"tap", "ok"})
            if (ComponentButton* button = FindVisibleButton(PopupReward, name))
                button->Click();
}

// Ends a run, waits until everything has been counted, and checks which screen comes next.
void LeaveResults(const RunRequest& request, DefAppCommand::EndReason reason, ScreenId next)
{
    MenuScript script{{0, [=] { GameplayController::GetInstance()->StartRun(request); }},
                      {200, [=] { GameplayController::GetInstance()->End(reason); }},
                      {320, [] { Press(CanvasResults, "button_ok"); }},
                      {350,
                       []
                       {
                           EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasResults))
                               << "it still counts";
                           Press(CanvasResults, "button_skip");
                       }},
                      {1110, [] { Press(CanvasResults, "button_ok"); }},
                      {1300, [=] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(next)); }}};
    for (int frame = 400; frame < 1100; frame += 25)
        script[frame] = TakeRewards;
    Play(script);
}
}

TEST(Results, LeadToTheMenuAfterADefeat) { LeaveResults({}, DefAppCommand::EndReason::Die, CanvasMain); }

TEST(Results, LeadToTheMapAfterAVictory) { LeaveResults({}, DefAppCommand::EndReason::Win, CanvasMap); }

TEST(Results, AreLeftOutAfterARunThatIsQuit)
{
    Play({{0, [] { GameplayController::GetInstance()->StartRun({.kind = RunKind::Endless}); }},
          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Quit); }},
          {300,
           []
           {
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasEndless));
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(BarMain)) << "it has the way on";
               GameScreenManager::GetInstance().HandleBackKey();
           }},
          {360, [] { GameScreenManager::GetInstance().HandleBackKey(); }},
          {420, [] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasMain)); }}});
}

TEST(Results, LeadToTheLobbyAfterAnEndlessRun)
{
    LeaveResults({.kind = RunKind::Endless}, DefAppCommand::EndReason::Die, CanvasEndless);
}
