#include "game/app/GameApp.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/app/PlayerProfile.h"
#include "game/app/SaveSlots.h"
#include "tests/support/TestFolder.h"
#include "tools/compiler/Compiler.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <set>

using namespace Tavrel;

namespace
{
// Goes to the next save slot every few frames, and notes the memory in use before each restart.
class SlotChanger
{
public:
    static constexpr int Rounds = 12;
    static constexpr int FramesInSlot = 5;

    SlotChanger() { WaitAFrame(); }

    std::vector<size_t> usedBytes;

private:
    void WaitAFrame()
    {
        MainThreadQueue::GetInstance().Post([this] { RunFrame(); });
    }

    void RunFrame()
    {
        if (++frame < Rounds * FramesInSlot)
            WaitAFrame();
        if (frame % FramesInSlot != 0)
            return;
        EXPECT_EQ(GetProfile()->GetSlot(), GetCurrentSlot());
        usedBytes.push_back(mallinfo2().uordblks);
        SaveSlotIndex((GetCurrentSlot() + 1) % SaveSlotCount);
        GameApp::GetInstance().RequestRestart();
    }

    int frame = 0;
};
}

TEST(GameApp, AnotherSlotRestartsInPlaceWithSteadyMemory)
{
    const TestFolder folder;
    std::vector<ContentCompiler::Step> steps = ContentCompiler::GetSteps();
    const std::set<std::string> slow{"pictures", "atlases", "backgrounds", "skeletons"}; // and not needed here
    std::erase_if(steps, [&](const ContentCompiler::Step& step) { return slow.contains(step.name); });
    ContentCompiler::Compiler(PROJECT_FOLDER "/content", folder / "bundle").Run(steps);

    App::Options options;
    options.isOffscreen = true;
    options.frames = SlotChanger::Rounds * SlotChanger::FramesInSlot + 2;
    options.bundle = folder / "bundle";
    options.documents = folder / "documents";
    std::string problem;
    const std::unique_ptr<App::Application> application = App::Application::Start(options, problem);
    ASSERT_TRUE(application) << problem;
    SetGameCreator([]() -> std::unique_ptr<TavrelGame> { return std::make_unique<GameApp>(""); });
    TavrelAppDelegate delegate(*application);
    ASSERT_TRUE(delegate.didFinishLaunching());
    SlotChanger changer;
    EXPECT_EQ(application->Run(delegate), 0);
    SetGameCreator(nullptr);

    const std::vector<size_t>& used = changer.usedBytes;
    ASSERT_EQ(used.size(), size_t(SlotChanger::Rounds));
    const size_t half = SlotChanger::Rounds / 2; // the lowest of some rounds: what lies in caches goes up and down
    EXPECT_LT(*std::min_element(used.begin() + half, used.end()),
              *std::min_element(used.begin(), used.begin() + half) + 1'000'000);
}
