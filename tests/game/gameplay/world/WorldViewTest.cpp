/*
 * Resizes the display during a single run and checks where the hero stands on three shapes of it.
 * The test prepares resize commands as input and checks as script entries, and Play then runs both
 * on the same frames. Further entries hold the waves back.
 */
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(WorldView, KeepsTheHeroNearAQuarterOfEveryDisplay)
{
    constexpr struct
    {
        const char* shape;
        int width, height;
    } Displays[] = {{"phone", 1334, 617}, {"desktop", 1280, 720}, {"tablet", 1200, 900}};
    constexpr int FramesEach = 20; // he moves there at once

    GameRun run;
    MenuScript script{{0, [] { GameplayController::GetInstance()->StartRun({}); }}};
    int frame = 500;
    for (const auto& display : Displays)
    {
        // The input needs FrameOfOpenMenu added to its frames; the keys of the script don't.
        run.input += std::to_string(FrameOfOpenMenu + frame) + " resize " + std::to_string(display.width) + " " +
                     std::to_string(display.height) + "\n";
        // Ten frames after the resize and ten before the next: the first resize is at 500, its
        // check at 510.
        script[frame + FramesEach - 10] = [&display]
        {
            const GameplayWorld* world = GameplayController::GetInstance()->GetWorld();
            ASSERT_TRUE(world && world->GetHero());
            const WorldView& view = world->GetView();
            const float width = view.GetSize().x;
            const float ahead = view.GetRightEdge() - world->GetHero()->GetPosition().x;
            // Three quarters of the width ahead of him put him at 0.25; 0.22 to 0.28 is accepted.
            EXPECT_NEAR(1 - ahead / width, 0.25f, 0.03f) << display.shape;
            EXPECT_GT(ahead, 450) << display.shape << ": he sees dangers too late";
        };
        frame += FramesEach;
    }
    // Holds are renewed at 1, 31, 61 and so on. An entry that already exists is kept.
    for (int held = 1; held < frame; held += 30) // no waves, so that nothing hits him
        script.try_emplace(held,
                           []
                           {
                               if (GameplayWorld* world = GameplayController::GetInstance()->GetWorld())
                                   world->GetWaves().HoldFor(1);
                           });
    Play(script, std::move(run));
}
