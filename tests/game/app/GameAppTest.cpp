#include "game/app/GameApp.h"

#include "game/profile/GameRestart.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "tests/support/GameRun.h"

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
