// A crowded moment in a run: 200 enemies with 100 shots among them. Updating covers behaviours, animations, collisions
// and hits; drawing covers all vertices and the commands for the GPU. Each should take at most half a millisecond on
// one core, to leave room for the rest of the frame.
#include "engine/render/IRenderer.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/particles/ParticleSystem.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/profile/PlayerProfile.h"
#include "tests/benchmarks/Graphics.h"
#include "tests/support/AllocationCounter.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/SkeletonFiles.h"
#include "tests/support/TestGame.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>

using namespace Tavrel;

namespace
{
constexpr int EnemyCount = 200;
constexpr int ShotCount = 100;
constexpr float Forever = 1e6f;

std::string Read(const std::filesystem::path& path)
{
    std::ifstream stream(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

void MountSkeletons()
{
    auto skeletons = MakeMemoryRoot();
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_FOLDER "/content/skeletons"))
        if (file.path().extension() == ".skeleton")
            AddSkeletonFiles(*skeletons, "skeletons/" + file.path().stem().string(), Read(file.path()));
    const std::string page = Read(PROJECT_FOLDER "/content/icon.bmp"); // any picture will do
    const auto bytes = std::as_bytes(std::span(page));
    skeletons->Add("skeletons/page.png", {bytes.begin(), bytes.end()});
    FileSystem::GetInstance().Mount(std::move(skeletons), "skeletons", 2);
}

// Creates what a run needs, until the program ends
bool StartGame()
{
    StartGraphics();
    MountSkeletons();
    static const TestGame game;
    static const GameSoundManager sound;
    static const ParticleSystem particles("particles/particles.ptc");
    static const InputManager devices;
    static const GameInput input;
    AddRecords("labs", R"({"labs": [{"id": "empty"}]})");
    return true;
}

// Nobody dies, so the number of entities stays the same.
class Crowd
{
public:
    Crowd()
    {
        [[maybe_unused]] static const bool isStarted = StartGame();
        world.StartRun({.lab = GetDefs<DefLab>().FindById("empty")}, Loadout::Of(*GetProfile()));
        world.GetWaves().HoldFor(Forever);
        world.Update(RunClock::Step);
        for (int i = 0; i < EnemyCount; ++i)
            Add(std::array{"glover", "petri", "pinch", "corky"}[size_t(i) % 4], i, EntityKind::Run);
        for (int i = 0; i < ShotCount; ++i)
            Add("hero_shot", i * EnemyCount / ShotCount, EntityKind::Hero);
        for (int i = 0; i < 60; ++i) // until each of them has hit somebody
            Step();
    }

    // Entities that leave the view come back on the other side.
    void Step()
    {
        for (const auto& entity : world.GetEntities())
            if (const float x = entity->GetPositionIn(Coordinates::View).x; entity.get() != world.GetHero())
                entity->SetPositionIn(Coordinates::View, {x < -Edge  ? Edge
                                                          : x > Edge ? -Edge
                                                                     : x,
                                                          entity->GetPositionIn(Coordinates::View).y});
        world.Update(RunClock::Step);
    }

    void Draw()
    {
        GetRenderer().BeginFrame();
        world.Render();
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
    }

    size_t GetCount() const { return world.GetEntities().size(); }

private:
    static constexpr float Edge = 330;

    void Add(const char* id, int number, EntityKind kind)
    {
        GameEntity* entity = world.Spawn(GetDefs<DefEntity>().FindById(id), kind);
        entity->SetPositionIn(Coordinates::View, {float(number % 25) * 26 - 320, float(number / 25) * 30 - 120});
        entity->SetMaxHealth(Forever);
        entity->SetHealth(Forever);
        entity->fliesOn = true;
    }

    GameplayWorld world;
};

template <typename Work>
void Measure(benchmark::State& state, Work work)
{
    const uint64_t before = CountAllocations();
    for (auto _ : state)
        work();
    state.counters["allocations"] =
        benchmark::Counter(double(CountAllocations() - before), benchmark::Counter::kAvgIterations);
}

void CrowdedStep(benchmark::State& state)
{
    Crowd crowd;
    Measure(state, [&] { crowd.Step(); });
    state.counters["entities"] = double(crowd.GetCount());
}
BENCHMARK(CrowdedStep)->Unit(benchmark::kMicrosecond);

void CrowdedPicture(benchmark::State& state)
{
    Crowd crowd;
    Measure(state, [&] { crowd.Draw(); });
}
BENCHMARK(CrowdedPicture)->Unit(benchmark::kMicrosecond);
}
