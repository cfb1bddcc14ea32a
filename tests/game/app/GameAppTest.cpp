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
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

#include <malloc.h>

#include <algorithm>
#include <limits>

using namespace Tavrel;

TEST(GameApp, AnotherSlotRestartsInPlaceWithSteadyMemory)
{
    constexpr int FramesInSlot = 5;
    std::vector<size_t> usedBytes; // before each restart

    GameRun run;
    run.isPainted = true;
    run.Play(18 * FramesInSlot,
             [&](int frame)
             {
                 if (frame % FramesInSlot != 0)
                     return;
                 EXPECT_EQ(GetProfile()->GetSlot(), GetCurrentSlot());
                 usedBytes.push_back(mallinfo2().uordblks);
                 SaveSlotIndex((GetCurrentSlot() + 1) % SaveSlotCount);
                 GameRestart::GetInstance().Request();
             });

    // Loading gets equally far in every fifth slot. The first ones fill caches, and at times another thread holds a
    // megabyte. But a leak shows each time, so that even the least growth is large.
    constexpr size_t Period = 5;
    ASSERT_GE(usedBytes.size(), 18u);
    int64_t leastGrowth = std::numeric_limits<int64_t>::max();
    for (size_t i = 2 * Period; i < usedBytes.size(); ++i)
        leastGrowth = std::min(leastGrowth, int64_t(usedBytes[i]) - int64_t(usedBytes[i - Period]));
    EXPECT_LT(leastGrowth, 50'000) << testing::PrintToString(usedBytes);
}

// The saved game would lose for good what the table lists.
TEST(GameApp, RefusesToStartWithADamagedTable)
{
    for (const char* table : {"json/trophies.json", "csv/shop.csv"})
    {
        GameRun run;
        run.cutFile = table;
        run.Play(1, [&](int) { ADD_FAILURE() << table; });
    }
}

// Who is out of health and doesn't want a refill may as well close the window as press the button. Who has beaten the
// last boss needn't watch how the hero flies off.
TEST(GameApp, SettlesTheRunInWhichTheWindowIsClosed)
{
    enum class State
    {
        Flying,
        Dead,
        Won
    };
    for (const State state : {State::Flying, State::Dead, State::Won})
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
                         if (state == State::Dead)
                             runs.GetWorld()->GetHero()->SetHealth(0);
                     }
                     if (frame == FrameOfOpenMenu + 400)
                     {
                         EXPECT_EQ(runs.GetWorld()->GetHeroController()->IsDead(), state == State::Dead);
                         if (state == State::Won)
                             runs.GetWorld()->GetHeroController()->OnWaveCompleted(true);
                     }
                 });
        run.Play(FrameOfLoadedProfile,
                 [&](int frame)
                 {
                     if (frame != FrameOfLoadedProfile)
                         return;
                     EXPECT_GE(GetProfile()->statistics.enemiesDefeated, 50);
                     const int more = GetProfile()->wallet.Get(Currency::Coins) - coins;
                     EXPECT_EQ(more >= 1000, state != State::Flying) << more;
                     EXPECT_EQ(GetProfile()->story.labIndex, int(state == State::Won));
                 });
    }
}
