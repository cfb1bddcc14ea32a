#include "game/app/GameApp.h"

#include "game/profile/GameRestart.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "tests/support/GameRun.h"

#include <malloc.h>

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
    EXPECT_LT(usedBytes.back(), usedBytes[2] + 100'000); // the first rounds fill caches
}
