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
        ASSERT_TRUE(runner.IsRunning());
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
               hearIt();
               EXPECT_EQ(getCoins(), after);
           }}});
}
