/*
 * Checks that the level wheel opens the reward popup once its rim is full, closes along with it,
 * and can be skipped. Both tests queue level rewards before they open the wheel.
 */
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(LevelWheelPopup, FillsThenShowsTheLevelsRewardAndGoesWithIt)
{
    const auto isOpen = [](ScreenId id) { return GameScreenManager::GetInstance().IsOpenOrPending(id); };
    const MenuScript script = {
        {0,
         []
         {
             RewardQueue::GetInstance()->AddLevelRewards(1, 2, 0);
             GameScreenManager::GetInstance().Open(PopupWheel);
         }},
        {90, [&isOpen] { EXPECT_FALSE(isOpen(PopupReward)) << "before the rim is full"; }},
        {200,
         [&isOpen]
         {
             EXPECT_TRUE(isOpen(PopupWheel));
             EXPECT_TRUE(isOpen(PopupReward));
             // The queue is emptied before the popup closes, so no further reward is waiting and
             // the wheel has to be gone by 230.
             RewardQueue::GetInstance()->Clear();
             GameScreenManager::GetInstance().Close(PopupReward);
         }},
        {230, [&isOpen] { EXPECT_FALSE(isOpen(PopupWheel)); }},
    };
    Play(script);
}

TEST(LevelWheelPopup, CanBeSkippedAfterAMissionsClaim)
{
    const MenuScript script = {
        {0,
         []
         {
             // The script never lifts this lock, so the tap at 60 has to reach the wheel in spite
             // of it. The reward is then there by 80, while an unskipped wheel hasn't opened it
             // even at 90.
             ScreenFlow::GetInstance().SetInputLock(BarEffects, "button_dummy", true); // as the missions do
             RewardQueue::GetInstance()->AddLevelRewards(1, 2, 0);
             Screens().Open(PopupWheel);
         }},
        {60, [] { Tap(PopupWheel, "close"); }},
        {80, [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupReward)); }},
    };
    Play(script);
}
