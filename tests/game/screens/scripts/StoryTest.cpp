/*
 * Plays story scripts inside the running menus and checks what they leave behind: the present, the
 * checkpoint and the restriction of the player's input. Play() takes a list of numbered moments
 * with an action for each, so a test starts a script at one moment, acts on it at a later one and
 * looks at the result after that.
 */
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
        // Without this check a script that doesn't start would pass the second hearing unnoticed,
        // since the coins would stay the same then, too.
        ASSERT_TRUE(runner.IsRunning());
        // One Skip() needn't bring the script to its end, so it is repeated until the runner
        // stops.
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
               // The second hearing starts with the checkpoint already reached, and must end at
               // the same one without adding coins.
               hearIt();
               EXPECT_EQ(getCoins(), after);
           }}});
}

namespace
{
void Start(const char* script)
{
    // The sequence is started directly by its id, not through a DefSeqTrigger as in the test
    // above. The id must exist, as the result is dereferenced at once.
    GameCommandRunner::GetInstance()->Start(*GetDefs<DefAppCommandSeq>().FindById(script), nullptr);
}

bool IsPlayerHeld() { return UserInterfaceManager::GetInstance().GetInputRestriction(); }

void PressEscape(bool isDown) { TavrelAppDelegate::sharedInstance()->KeyChanged(App::Key::Escape, isDown, false); }
}

// While door_missions goes on, the back key must still close the popup, which is looked at 70
// steps later. first_upgrade does hold the player, so there Escape has to end the script and lift
// the restriction as well.
TEST(Story, HoldsNobodyInTheGearAndCanBeSkippedWithAKey)
{
    Play({{0,
           []
           {
               Screens().Open(PopupJetpack);
               Start("door_missions");
           }},
          {90, [] { Screens().HandleBackKey(); }},
          {160,
           []
           {
               EXPECT_FALSE(Screens().IsOpenOrPending(PopupJetpack));
               Start("first_upgrade");
           }},
          {260,
           []
           {
               EXPECT_TRUE(IsPlayerHeld());
               PressEscape(true);
           }},
          {264, [] { PressEscape(false); }},
          {280, []
           {
               EXPECT_FALSE(IsPlayerHeld());
               EXPECT_FALSE(GameCommandRunner::GetInstance()->IsRunning());
           }}});
}

TEST(Story, LetsGoOfThePlayerWhoSkipsAHintWithOneHandAndFollowsItWithTheOther)
{
    // The press on the button comes one step after the click on skip, so both ways out of the hint
    // are taken almost together. The restriction must be gone whichever of them ends it.
    Play({{0, [] { Start("first_upgrade"); }},
          {140, [] { FindVisibleButton(BarEffects, "skip")->Click(); }},
          {141, [] { Press(CanvasMain, "button_jetpack"); }},
          {200, [] { EXPECT_FALSE(IsPlayerHeld()); }}});
}
