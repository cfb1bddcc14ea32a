/*
 * Upgrades one powerup through its popup and then does a research, all with buttons. The profile
 * gets coins and cards for two upgrades, so that a second press in the same frame could pay if
 * nothing else stopped it. After that the test tries to go back during and after the sale, spends
 * its only token and taps the reward box open.
 */
#include "game/defs/DefPowerup.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(Powerups, AreUpgradedOnceForTheirPriceAndFoundByResearch)
{
    struct Terms
    {
        int price, cards;
    };
    const auto getMagnet = [] { return GetDefs<DefPowerup>().FindById("magnet"); };
    // Reads price and cards from the tables, so the test holds when they are rebalanced. `level`
    // is the one before the upgrade: getTerms(0) is what going from 0 to 1 takes.
    const auto getTerms = [&](int level) -> Terms
    {
        const MetaTables& tables = *GetMetaTables();
        const PowerupMeta& magnet = *tables.FindPowerup(getMagnet());
        return {tables.GetPowerupUpgradeCost(magnet, level), tables.GetDuplicatesNeeded(magnet, level)};
    };
    const auto isOpen = [](ScreenId id) { return GameScreenManager::GetInstance().IsOpenOrPending(id); };
    const auto goBack = [] { GameScreenManager::GetInstance().GetScreen(PopupPowerupUpgrade)->OnBack(); };
    const auto tapBox = [] { FindVisibleButton(PopupReward, "tap")->Click(); };
    const auto isBoxShown = [] {
        return static_cast<ComponentVisual*>(ScreenFlow::GetInstance().FindElement(PopupReward, "spine_box"))
            ->IsShown();
    };

    Play({
        {0,
         [&]
         {
             PlayerProfile& profile = *GetProfile();
             profile.wallet.Add(Currency::Coins, getTerms(0).price + getTerms(1).price, EarnReason::LevelRewards);
             profile.powerups.AddCards(getMagnet(), getTerms(0).cards + getTerms(1).cards);
             profile.research.AddTokens(1, EarnReason::LevelRewards);
             GameScreenManager::GetInstance().Open(CanvasPowerup);
         }},
        {40, [] { Press(CanvasPowerup, "button_magnet"); }},
        {70,
         []
         {
             // The first press starts a sale, and the second must have no effect. The next step
             // therefore finds level 1, the cards of the second upgrade still there and only the
             // first price spent.
             Press(PopupPowerupUpgrade, "button_buy");
             Press(PopupPowerupUpgrade, "button_buy");
         }},
        {80,
         [&]
         {
             EXPECT_EQ(GetProfile()->powerups.GetLevel(getMagnet()), 1);
             EXPECT_EQ(GetProfile()->powerups.GetCards(getMagnet()), getTerms(1).cards);
             EXPECT_EQ(GetProfile()->wallet.GetSpent(Currency::Coins), getTerms(0).price);
             // This attempt to leave comes ten frames after the purchase and must be ignored; the
             // one at frame 300 works.
             goBack();
         }},
        {300,
         [&]
         {
             EXPECT_TRUE(isOpen(PopupPowerupUpgrade)) << "nobody leaves during a sale";
             goBack();
         }},
        {330,
         [&]
         {
             EXPECT_FALSE(isOpen(PopupPowerupUpgrade));
             Press(CanvasPowerup, "button_research");
         }},
        {350,
         [&]
         {
             // The token is gone as soon as the reward popup is open, before the first tap on the
             // box.
             EXPECT_EQ(GetProfile()->research.GetTokens(), 0);
             EXPECT_TRUE(isOpen(PopupReward));
             tapBox();
         }},
        {360, tapBox},
        {600,
         [&]
         {
             // Two taps were made by frame 360. The 240 frames since then must not open the box by
             // themselves.
             EXPECT_TRUE(isBoxShown()) << "it waits for the third tap";
             tapBox();
         }},
        {660, [&] { EXPECT_FALSE(isBoxShown()); }},
    });
}
