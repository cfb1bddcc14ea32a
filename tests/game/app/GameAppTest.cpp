#include "game/app/GameApp.h"

#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/GameRestart.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

#include <malloc.h>

#include <algorithm>

using namespace Tavrel;

TEST(GameApp, AnotherSlotRestartsInPlaceWithSteadyMemory)
{
    constexpr int FramesInSlot = 5;
    std::vector<size_t> usedBytes; // before each restart

    GameRun run;
    run.isPainted = true;
    run.Play(60,
             [&](int frame)
             {
                 if (frame % FramesInSlot != 0)
                     return;
                 EXPECT_EQ(GetProfile()->GetSlot(), GetCurrentSlot());
                 usedBytes.push_back(mallinfo2().uordblks);
                 SaveSlotIndex((GetCurrentSlot() + 1) % SaveSlotCount);
                 GameRestart::GetInstance().Request();
             });

    ASSERT_GT(usedBytes.size(), 10u);
    // A leak shows in every round. The first ones fill caches, and now and then another thread keeps a block of memory
    // or gives one back.
    std::vector<int64_t> growth;
    for (size_t i = 3; i < usedBytes.size(); ++i)
        growth.push_back(int64_t(usedBytes[i]) - int64_t(usedBytes[i - 1]));
    std::sort(growth.begin(), growth.end());
    EXPECT_LT(growth[growth.size() / 2], 10'000);
}

// Who is out of health and doesn't want a refill may as well close the window as press the button.
TEST(GameApp, SettlesTheRunInWhichTheWindowIsClosed)
{
    for (const bool isDead : {true, false})
    {
        GameRun run;
        int coins = 0;
        run.Play(FrameOfOpenMenu + 400,
                 [&](int frame)
                 {
                     GameplayController& runs = *GameplayController::GetInstance();
                     if (frame == FrameOfOpenMenu)
                     {
                         coins = GetProfile()->wallet.Get(Currency::Coins);
                         runs.StartRun({});
                     }
                     if (frame == FrameOfOpenMenu + 300)
                     {
                         runs.GetWorld()->GetScore().AddCoins(1000);
                         GetProfile()->statistics.enemiesDefeated = 50;
                         if (isDead)
                             runs.GetWorld()->GetHero()->SetHealth(0);
                     }
                     if (frame == FrameOfOpenMenu + 400)
                         EXPECT_EQ(runs.GetWorld()->GetHeroController()->IsDead(), isDead);
                 });
        run.Play(FrameOfLoadedProfile,
                 [&](int frame)
                 {
                     if (frame != FrameOfLoadedProfile)
                         return;
                     EXPECT_GE(GetProfile()->statistics.enemiesDefeated, 50);
                     const int more = GetProfile()->wallet.Get(Currency::Coins) - coins;
                     EXPECT_EQ(more >= 1000, isDead) << more;
                 });
    }
}
