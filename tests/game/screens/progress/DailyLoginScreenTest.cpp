#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(DailyLoginScreen, PaysOnceADayAndReplacesASkinThatThePlayerHas)
{
    int coins = 0;
    const MenuScript script = {
        {0,
         []
         {
             GetMetaTables()->dailyLoginRewards[0] = {RewardType::SkinHero, "osric", 0};
             GetProfile()->wardrobe.SetUnlocked(GetDefs<DefHeroSkin>().FindById("osric"), true);
             GameScreenManager::GetInstance().Open(PopupDailyLogin);
         }},
        {10,
         [&coins]
         {
             coins = GetProfile()->wallet.Get(Currency::Coins);
             Press(PopupDailyLogin, "button_claim");
             Press(PopupDailyLogin, "button_claim");
         }},
        {15,
         [&coins]
         {
             EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins + 2000);
             EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(PopupReward));
         }},
    };
    Play(script);
}
