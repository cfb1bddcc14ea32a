// Fifty heroes with thirty bones, always blending from one animation to the next: clocks, poses, blends, and their
// vertices in the batch. Nothing is sent to the GPU.
#include "game/defs/DefSprite.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "tests/support/SkeletonFiles.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

using namespace Tavrel;

namespace
{
constexpr int HeroCount = 50;
// 25 + 5 gives the thirty bones.
constexpr int SpareBones = 5; // the hero's skeleton has 25

bool MountHero()
{
    std::ifstream file(PROJECT_FOLDER "/content/skeletons/hero.skeleton");
    std::string text{std::istreambuf_iterator<char>(file), {}};
    // Each spare bone goes directly in front of the "whole" line, which moves back by one line
    // each time, so they stand in the order 0 to 4. If that line were missing, find would return
    // npos and insert would throw.
    for (int i = 0; i < SpareBones; ++i)
        text.insert(text.find("    whole "), "    spare-" + std::to_string(i) + " root\n");
    std::unique_ptr<MemoryRoot> files = MakeMemoryRoot();
    const bool isPacked = AddSkeletonFiles(*files, "hero", text);
    FileSystem::GetInstance().Mount(std::move(files), "heroes", 1);
    return isPacked;
}

void FiftyHeroes(benchmark::State& state)
{
    // The library may call this function several times to find an iteration count; being static,
    // the files are mounted only once.
    static const bool isMounted = MountHero();
    DefSprite sprite;
    sprite.filename = "hero";
    sprite.defaultMix = 0.2f;
    std::vector<SpineInstance> heroes(HeroCount);
    for (SpineInstance& hero : heroes)
        if (!isMounted || !hero.LoadFromDefinition(sprite))
            return state.SkipWithError("the hero can't be loaded");

    const SpineView view{{0, 0}, {1280, 720}, 320, 0, false};
    int frame = 0;
    for (auto _ : state)
    {
        BeginSpineDrawing();
        for (int i = 0; i < HeroCount; ++i)
        {
            SpineInstance& hero = heroes[size_t(i)];
            // A hero changes its animation every 12 frames, which at 1/60 s is 0.2 s, the same
            // figure as defaultMix. Adding i staggers the heroes, so 4 or 5 change in one frame.
            // Hero 2 starts "fly" in frame 10 (12 % 24 is 12) and "run" in frame 22 (24 % 24 is
            // 0).
            if ((frame + i) % 12 == 0)
                hero.SetAnimation({(frame + i) % 24 == 0 ? "run" : "fly", true});
            hero.Update(SpineInstance::AnyFrame, 1 / 60.0f);
            DrawSpineInstance(hero, view, 0.5f);
        }
        ++frame;
    }
}
BENCHMARK(FiftyHeroes)->Unit(benchmark::kMicrosecond);
}
