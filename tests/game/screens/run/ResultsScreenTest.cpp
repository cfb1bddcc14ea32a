#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
void TakeReward() // of a new level
{
    ScreenFlow& flow = ScreenFlow::GetInstance();
    if (GameScreenManager::GetInstance().IsOpenOrPending(PopupReward))
        flow.PostEvent({.layout = flow.GetLayout(PopupReward), .name = "reward_pressed"});
}

// Ends a run, waits until all is counted, and looks where the way leads.
void LeaveResults(const RunRequest& request, DefAppCommand::EndReason reason, ScreenId next)
{
    Play({{0, [=] { GameplayController::GetInstance()->StartRun(request); }},
          {200, [=] { GameplayController::GetInstance()->End(reason); }},
          {320, [] { Press(CanvasResults, "button_ok"); }},
          {350,
           []
           {
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasResults)) << "it still counts";
               Press(CanvasResults, "button_skip");
           }},
          {700, TakeReward},
          {800, TakeReward},
          {900, TakeReward},
          {1000, TakeReward},
          {1100, [] { Press(CanvasResults, "button_ok"); }},
          {1300, [=] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(next)); }}});
}
}

TEST(Results, LeadToTheMenuAfterADefeat) { LeaveResults({}, DefAppCommand::EndReason::Die, CanvasMain); }

TEST(Results, LeadToTheMapAfterAVictory) { LeaveResults({}, DefAppCommand::EndReason::Win, CanvasMap); }

TEST(Results, LeadToTheLobbyAfterAnEndlessRun)
{
    LeaveResults({.kind = RunKind::Endless}, DefAppCommand::EndReason::Die, CanvasEndless);
}
