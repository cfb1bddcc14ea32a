/*
 * Plays one upgrade of the magnet and one research through the real buttons, with a log sink that
 * collects names missing from layouts. The profile first gets what it has to pay; later frames
 * press buttons and compare level, cards, coins and tokens. Steps lie far enough apart for popups
 * to open and close, and the frame numbers build on MenuIsOpen and UpgradeIsOver.
 */
#include "engine/core/Log.h"
#include "engine/ui/components/ComponentButton.h"
#include "game/app/PlayerProfile.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/MetaTables.h"
#include "game/screens/GameScreenManager.h"
#include "tests/support/GameRun.h"

using namespace Tavrel;

namespace
{
std::vector<std::string> missingNames; // that screens have asked their layouts for

void NoteMissingName(std::string_view line)
{
    // Has to match the wording of the log line, since the list is filled through this match alone.
    if (line.find("this layout doesn't have") != line.npos)
        missingNames.emplace_back(line);
}

void Press(ScreenId screen, const char* button)
{
    auto* found = GameCore::Cast<ComponentButton>(ScreenFlow::GetInstance().FindElement(screen, button));
    // Returns from Press before the null pointer is used; the calling test goes on.
    ASSERT_TRUE(found) << button;
    found->Click();
}
}

TEST(Powerups, AreUpgradedOnceForTheirPriceAndFoundByResearch)
{
    constexpr int MenuIsOpen = 240;
    constexpr int UpgradeIsOver = MenuIsOpen + 300;
    const auto getMagnet = [] { return GetDefs<DefPowerup>().FindById("magnet"); };
    const auto getTerms = [&](int level)
    {
        const MetaTables& tables = *GetMetaTables();
        const PowerupMeta& magnet = *tables.FindPowerup(getMagnet());
        return std::pair(tables.GetPowerupUpgradeCost(magnet, level), tables.GetDuplicatesNeeded(magnet, level));
    };

    missingNames.clear();
    const LogSink former = SetLogSink(NoteMissingName);
    GameRun().Play(UpgradeIsOver + 60,
                   [&](int frame)
                   {
                       PlayerProfile& profile = *GetProfile();
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       // Evaluated on every frame, not just in the cases below, so the definitions
                       // and tables must exist from the first callback on.
                       const auto [price, cards] = getTerms(0);
                       const auto [nextPrice, nextCards] = getTerms(1);
                       switch (frame)
                       {
                       case MenuIsOpen:
                           // Enough for two upgrades, so that a second press would not fail for
                           // lack of coins or cards. With one upgrade the level is 1, nextCards
                           // are left and just the first price is spent.
                           profile.AddCurrency(Currency::Coins, price + nextPrice, EarnReason::LevelRewards);
                           profile.AddPowerupCards(getMagnet(), cards + nextCards);
                           profile.AddGachaTokens(1, EarnReason::LevelRewards);
                           screens.Open(CanvasPowerup);
                           break;
                       case MenuIsOpen + 40: Press(CanvasPowerup, "button_magnet"); break;
                       case MenuIsOpen + 70:
                           Press(PopupPowerupUpgrade, "button_buy");
                           Press(PopupPowerupUpgrade, "button_buy");
                           break;
                       case MenuIsOpen + 80:
                           EXPECT_EQ(profile.GetPowerupLevel(getMagnet()), 1);
                           EXPECT_EQ(profile.GetPowerupCards(getMagnet()), nextCards);
                           EXPECT_EQ(profile.GetSpentCurrency(Currency::Coins), price);
                           // Comes 10 frames after the purchase and must not close the popup,
                           // which is still expected at frame 540. The same call there does close
                           // it, by frame 570.
                           screens.GetScreen(PopupPowerupUpgrade)->OnBack();
                           break;
                       case UpgradeIsOver:
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupPowerupUpgrade)) << "nobody leaves during a sale";
                           screens.GetScreen(PopupPowerupUpgrade)->OnBack();
                           break;
                       case UpgradeIsOver + 30:
                           EXPECT_FALSE(screens.IsOpenOrPending(PopupPowerupUpgrade));
                           Press(CanvasPowerup, "button_research");
                           break;
                       case UpgradeIsOver + 50:
                           EXPECT_EQ(profile.GetGachaTokens(), 0);
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupReward));
                           break;
                       }
                   });
    // Restored before the check, so that later tests log as before.
    SetLogSink(former);
    EXPECT_EQ(missingNames, std::vector<std::string>());
}
