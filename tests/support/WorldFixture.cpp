/*
 * Gives each test a fresh world with repeatable conditions: skeletons compiled into memory, a
 * fixed random seed and the loadout of a new profile. Tests start a run, hold or release the jump
 * button, and advance the world in fixed steps.
 */
#include "tests/support/WorldFixture.h"

#include "engine/core/FileRoots.h"
#include "engine/core/Random.h"
#include "engine/render/IRenderer.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/SkeletonFiles.h"

#include <filesystem>
#include <fstream>

using namespace Tavrel;

void WorldFixture::SetUp()
{
    RendererFixture::SetUp();
    GetRenderer().SetScreenSize(640, 480); // decides how much of the world is visible
    auto skeletons = MakeMemoryRoot();
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_FOLDER "/content/skeletons"))
        if (file.path().extension() == ".skeleton")
        {
            std::ifstream stream(file.path());
            const std::string text{std::istreambuf_iterator<char>(stream), {}};
            ASSERT_TRUE(AddSkeletonFiles(*skeletons, "skeletons/" + file.path().stem().string(), text));
        }
    FileSystem::GetInstance().Mount(std::move(skeletons), "skeletons", 2);
    objects = std::make_unique<Objects>();
    // Seeded before the world is created, so that its construction can't draw from an unknown
    // state.
    Random::GetGlobal().Seed(1);
    loadout = Loadout::Of(PlayerProfile());
    world = std::make_unique<GameplayWorld>();
}

// Takes things down in reverse order, the world before the objects created ahead of it.
void WorldFixture::TearDown()
{
    world.reset();
    objects.reset();
    FileSystem::GetInstance().Unmount("skeletons");
    RendererFixture::TearDown();
}

void WorldFixture::StartRun(const RunRequest& request)
{
    RunRequest wanted = request;
    if (!wanted.lab && wanted.IsInLab())
        wanted.lab = GetDefs<DefLab>().GetStoryLab(0);
    world->StartRun(wanted, loadout);
    constexpr float Forever = 1e6f;
    // Keeps the waves from interfering with what a test sets up itself.
    world->GetWaves().HoldFor(Forever);
}

void WorldFixture::Step(int count)
{
    for (int i = 0; i < count; ++i)
    {
        // Input comes first, so that a change by Hold counts in the same step.
        GameInput::GetInstance()->Update(true);
        world->Update(RunClock::Step);
    }
}

// Checks before each step, so it returns 0 if the condition already holds, and -1 after 3600
// steps.
int WorldFixture::StepUntil(const std::function<bool()>& condition)
{
    constexpr int Minute = 3600;
    for (int steps = 0; steps < Minute; ++steps)
    {
        if (condition())
            return steps;
        Step();
    }
    return -1;
}

void WorldFixture::Hold(bool isDown) { GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, isDown); }
