// A step of a run with 200 enemies and 100 shots among them: behaviours, animations, collisions, hits. It has to leave
// room for everything else in a frame: half a millisecond on one core.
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
#include "tests/support/CompiledRecords.h"
#include "tests/support/SkeletonFiles.h"
#include "tests/support/TestGame.h"

#include <benchmark/benchmark.h>

#include <fstream>

using namespace Tavrel;

namespace
{
constexpr int EnemyCount = 200;
constexpr int ShotCount = 100;

void MountSkeletons()
{
    auto skeletons = MakeMemoryRoot();
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_FOLDER "/content/skeletons"))
        if (file.path().extension() == ".skeleton")
        {
            std::ifstream stream(file.path());
            const std::string text{std::istreambuf_iterator<char>(stream), {}};
            AddSkeletonFiles(*skeletons, "skeletons/" + file.path().stem().string(), text);
        }
    FileSystem::GetInstance().Mount(std::move(skeletons), "skeletons", 2);
}

// What a run needs, until the program ends
void StartGame()
{
    StartGraphics();
    MountSkeletons();
    static const TestGame game;
    static const GameSoundManager sound;
    static const ParticleSystem particles("particles/particles.ptc");
    static const InputManager devices;
    static const GameInput input;
    AddRecords("labs", R"({"labs": [{"id": "empty"}]})");
}

void CrowdedStep(benchmark::State& state)
{
    static const bool isStarted = (StartGame(), true);
    GameplayWorld world;
    world.StartRun({.lab = isStarted ? GetDefs<DefLab>().FindById("empty") : nullptr});
    constexpr float Forever = 1e6f;
    world.GetWaves().HoldFor(Forever);
    world.Update(RunClock::Step);

    const auto& entities = GetDefs<DefEntity>();
    const char* enemies[] = {"glover", "petri", "pinch", "corky"};
    const auto fill = [&](int count, auto find, EntityKind kind)
    {
        for (int i = 0; i < count; ++i)
        {
            const Vector2 place = {float(i % 25) * 20 - 100, float(i / 25) * 30 - 120};
            GameEntity* entity = world.Spawn(find(i), kind, world.GetView().ToWorld(place));
            entity->SetMaxHealth(Forever);
            entity->SetHealth(Forever);
        }
    };
    const auto refill = [&]
    {
        int enemyCount = 0, shotCount = 0;
        for (const auto& entity : world.GetEntities())
            (entity->GetKind() == EntityKind::Hero ? shotCount : enemyCount) += entity->IsAlive();
        fill(
            EnemyCount - enemyCount, [&](int i) { return entities.FindById(enemies[i % 4]); }, EntityKind::Run);
        fill(
            ShotCount - shotCount, [&](int) { return entities.FindById("hero_shot"); }, EntityKind::Hero);
    };
    for (auto _ : state)
    {
        state.PauseTiming();
        refill();
        state.ResumeTiming();
        world.Update(RunClock::Step);
    }
}
BENCHMARK(CrowdedStep)->Unit(benchmark::kMicrosecond);
}
