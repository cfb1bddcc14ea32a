/*
 * Plays the jetpack popup with steps bound to frames. The first test gives the player just enough
 * coins for two upgrades and one point too few for the next jetpack, then checks which purchases
 * go through and which are refused. The second one buys with the Return key and keeps pressing it,
 * to see that the focus stays and nothing more is sold.
 */
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/LabRequirement.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Compares both balances, both levels and the number of jetpacks together, so a purchase that had
// to be refused is noticed wherever it leaves a trace.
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
    // The first step fills these in and later ones compare with them. The steps hold references,
    // so the variables must live until Play returns.
    int attackCost = 0;
    int gems = 0;
    int gemsAfterPurchase = 0;
    // Steps are counted from FrameOfOpenMenu, so the difference in the first key names the frame
    // at which the profile is loaded.
    const MenuScript script = {
        {FrameOfLoadedProfile - FrameOfOpenMenu,
         [&]
         {
             PlayerProfile& profile = *GetProfile();
             const JetpackMeta::Level& costs =
                 *GetMetaTables()->FindJetpack(profile.jetpacks.GetSelected())->GetLevel(0);
             attackCost = costs.attackCost;
             // Adding the wanted amount less the present balance sets the balance: both upgrades
             // can be paid and 5 coins stay.
             profile.wallet.Add(Currency::Coins,
                                costs.healthCost + attackCost + 5 - profile.wallet.Get(Currency::Coins),
                                EarnReason::EndRace);
             profile.wallet.Add(Currency::HC, 490, EarnReason::EndRace);
             gems = profile.wallet.Get(Currency::HC);
             gemsAfterPurchase = gems - profile.jetpacks.GetNextPrice();
             // One point short of what the next jetpack needs, so the first attempt to buy it has
             // to fail although there are gems enough.
             profile.jetpacks.RaiseKudos(profile.jetpacks.GetNextKudos() - 1);
             profile.jetpacks.SetNumUnlocked(3);
         }},
        {0, [] { Screens().Open(PopupJetpack); }},
        {10, [] { Press(PopupJetpack, "stat_health.button_upgrade"); }},
        {50,
         [&]
         {
             ExpectOwned(attackCost + 5, gems, 1, 0, 1);
             // Levels count from 0 but are shown from 1. Health 1 and attack 0 appear as 2 and 1,
             // which makes the 3 in front of the slash.
             const AsciiString advice = DescribeRequirementBriefly(*GetDefs<DefLab>().GetStoryLab(0));
             EXPECT_TRUE(advice.View().find(" 3/") != std::string_view::npos)
                 << advice << ", but the bars show 2 and 1";
             Press(PopupJetpack, "stat_attack.button_upgrade");
         }},
        {90, [] { Press(PopupJetpack, "stat_attack.button_upgrade"); }}, // too expensive
        {92, [] { Press(PopupJetpack, "button_jetpack_2.button_jetpack"); }},
        {110, [] { SendEvent(PopupJetpackPurchase, "buy_pressed"); }}, // one point is missing
        {120,
         []
         {
             Screens().Close(PopupJetpackPurchase);
             GetProfile()->jetpacks.RaiseKudos(9000);
         }},
        {150, [] { Press(PopupJetpack, "button_jetpack_3.button_jetpack"); }},
        {170, [] { SendEvent(PopupJetpackPurchase, "buy_pressed"); }}, // the second one comes first
        {180, [] { Screens().Close(PopupJetpackPurchase); }},
        {210, [] { Press(PopupJetpack, "button_jetpack_2.button_jetpack"); }},
        {230,
         [&]
         {
             // Only the one attack upgrade was added since the last comparison. The second upgrade
             // and the two attempts to buy a jetpack have cost nothing.
             ExpectOwned(5, gems, 1, 1, 1);
             Press(PopupJetpackPurchase, "button_buy");
         }},
        {270,
         [&]
         {
             // The new jetpack is in use at once and starts with both levels at 0; the old one's
             // upgrades don't carry over.
             ExpectOwned(5, gemsAfterPurchase, 0, 0, 2);
             Screens().HandleBackKey(); // has no effect during the new jetpack's animation
         }},
        {275, [] { EXPECT_TRUE(Screens().IsOpenOrPending(PopupJetpack)); }},
        {450, [] { Screens().HandleBackKey(); }},
        {455, [] { EXPECT_FALSE(Screens().IsOpenOrPending(PopupJetpack)); }},
    };
    Play(script);
}

// He goes on pressing the key with which he bought it.
TEST(JetpackScreen, KeysStayOnTheNewJetpack)
{
    // Looked up at each use, because the popup isn't open yet when the lambda is made.
    const auto getNewJetpack = []
    {
        return GameCore::Cast<ComponentVisual>(
            ScreenFlow::GetInstance().FindElement(PopupJetpack, "button_jetpack_2.button_jetpack"));
    };
    GameRun run;
    // Input counts frames from the start of the run, unlike the steps, hence the added
    // FrameOfOpenMenu. The first press comes 20 frames after the focus was requested, and each is
    // held for 5 frames.
    for (const int frame : {80, 140, 170, 200, 230, 260, 290, 320})
        run.input +=
            Format("{0} key down Return\n{1} key up Return\n", FrameOfOpenMenu + frame, FrameOfOpenMenu + frame + 5)
                .CString();
    Play({{0,
           []
           {
               PlayerProfile& profile = *GetProfile();
               profile.wallet.Add(Currency::HC, 490, EarnReason::EndRace);
               profile.jetpacks.RaiseKudos(9000);
               profile.jetpacks.SetNumUnlocked(2);
               Screens().Open(PopupJetpack);
           }},
          {60, [&] { UserInterfaceManager::GetInstance().GetDpadFocus().Request(*getNewJetpack(), false); }},
          {400,
           [&]
           {
               // Eight presses may buy one jetpack only, and afterwards the focus must be on its
               // button again.
               EXPECT_EQ(GetProfile()->jetpacks.GetNumPurchased(), 2);
               EXPECT_EQ(UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent(), getNewJetpack());
           }}},
         std::move(run));
}
