#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
void ExpectOwned(int coins, int gems, int health, int attack, int jetpacks)
{
    const PlayerProfile& profile = *GetProfile();
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), coins);
    EXPECT_EQ(profile.wallet.Get(Currency::HC), gems);
    EXPECT_EQ(profile.jetpacks.GetHealthLevel(), health);
    EXPECT_EQ(profile.jetpacks.GetCannonLevel(), attack);
    EXPECT_EQ(profile.jetpacks.GetNumPurchased(), jetpacks);
}
}

TEST(JetpackScreen, ImprovesTheJetpackInUseAndSellsTheNextOne)
{
    const MenuScript script = {
        {FrameOfLoadedProfile - FrameOfOpenMenu,
         []
         {
             PlayerProfile& profile = *GetProfile();
             profile.wallet.Add(Currency::Coins, 130 - profile.wallet.Get(Currency::Coins), EarnReason::EndRace);
             profile.wallet.Add(Currency::HC, 20, EarnReason::EndRace);
             profile.jetpacks.RaiseKudos(900);
             profile.jetpacks.SetNumUnlocked(2);
         }},
        {0, [] { Screens().Open(PopupJetpack); }},
        {10, [] { Press(PopupJetpack, "stat_health.button_upgrade"); }},
        {12, [] { Press(PopupJetpack, "stat_attack.button_upgrade"); }}, // too early: the first one still moves
        {50,
         []
         {
             ExpectOwned(70, 30, 1, 0, 1);
             Press(PopupJetpack, "stat_attack.button_upgrade");
         }},
        {90, [] { Press(PopupJetpack, "stat_attack.button_upgrade"); }}, // too expensive
        {92, [] { Press(PopupJetpack, "button_jetpack_2.button_jetpack"); }},
        {110,
         []
         {
             ExpectOwned(5, 30, 1, 1, 1);
             Press(PopupJetpackPurchase, "button_buy");
         }},
        {150,
         []
         {
             ExpectOwned(5, 0, 0, 0, 2);
             Screens().HandleBackKey(); // has no effect during the new jetpack's animation
         }},
        {155, [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupJetpack)); }},
        {330, [] { Screens().HandleBackKey(); }},
        {335, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupJetpack)); }},
    };
    Play(script);
}
