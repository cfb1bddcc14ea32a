/*
 * Checks the daily login popup from both sides: what a claim pays, and when the popup opens
 * without being asked. The first test opens it by hand and compares the wallet before and after
 * the claim. The second only leaves the menu and comes back to it, and moves the clock on by a day
 * in between.
 */
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

TEST(DailyLoginScreen, PaysOnceADayAndReplacesASkinThatThePlayerHas)
{
    // Lives outside the script because two steps share it by reference: the one at 10 stores the
    // balance just before the claim, and the one at 15 compares with it.
    int coins = 0;
    const MenuScript script = {
        {0,
         []
         {
             // Today's reward becomes a skin that the next line unlocks, so the claim has to pay
             // coins instead. Both must be set before the popup opens.
             GetMetaTables()->dailyLoginRewards[0] = {RewardType::SkinHero, "osric", 0};
             GetProfile()->wardrobe.SetUnlocked(GetDefs<DefHeroSkin>().FindById("osric"), true);
             GameScreenManager::GetInstance().Open(PopupDailyLogin);
         }},
        {10,
         [&coins]
         {
             coins = GetProfile()->wallet.Get(Currency::Coins);
             ComponentButton* today = FindVisibleButton(PopupDailyLogin, "touch");
             // The ASSERT leaves only this lambda, which is enough to keep a null button from
             // being clicked; the later steps still run.
             ASSERT_TRUE(today);
             today->Click();
             Press(PopupDailyLogin, "button_claim");
         }},
        {15,
         [&coins]
         {
             EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins + 2000);
             EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(PopupReward));
             EXPECT_TRUE(FindVisibleButton(PopupDailyLogin, "claim")) << "changed before the reward covered it";
         }},
        {60, [] { GameScreenManager::GetInstance().GoBack(); }},
        {63, [] { EXPECT_FALSE(FindVisibleButton(PopupDailyLogin, "claim")); }}, // the reward still covers it
    };
    Play(script);
}

TEST(DailyLoginScreen, OpensByItselfOnceADay)
{
    // Builds a step for the script. isOpen is captured by value because the step runs long after
    // this call has returned.
    const auto expect = [](bool isOpen)
    { return [=] { EXPECT_EQ(Screens().IsOpenOrPending(PopupDailyLogin), isOpen); }; };
    // Going to the shop and back makes the menu appear again, which is when the popup may open by
    // itself. The same pair of steps must give nothing at 220, on the same day, and the popup at
    // 340, on the next.
    const auto leave = [] { Screens().Open(CanvasShop); };
    const auto comeBack = [] { Screens().GoBack(); };
    Play({{0,
           []
           {
               PlayerProfile& profile = *GetProfile();
               OpenEverything(profile);
               profile.prompts.allowsNotifications = true; // so nobody asks on the second day
               profile.wallet.Add(Currency::XP, profile.experience.GetThreshold(4), EarnReason::EndRace);
           }},
          {60, expect(true)},
          {61, [] { Screens().GoBack(); }},
          {100, leave},
          {160, comeBack},
          {220, expect(false)},
          {221, leave},
          {280,
           [comeBack]
           {
               PlayerProfile& profile = *GetProfile();
               // The day passes while the shop is still open: the clock goes 24 * 3600 = 86400
               // seconds ahead and the calendar moves on before the menu returns, so the menu
               // already finds a new day.
               profile.Update(0, profile.Now() + 24 * 3600);
               profile.calendar.AdvanceDay();
               comeBack();
           }},
          {340, expect(true)}});
}
