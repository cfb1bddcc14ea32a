#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"
#include "tests/support/SimulatedPlayer.h"

using namespace Tavrel;

namespace
{
struct PlayedRun
{
    uint32_t seed = 0;
    float seconds = 0;
    int points = 0;
    int coins = 0;
    int waves = 0;
    float distance = 0;
    bool hasMetMiniboss = false;
    bool hasMetBoss = false;
    bool isWon = false;
    float bossSeconds = 0;
    int bossHealth = 100;
};

// Plays one run after the other from the open menu, each until the hero is down or has won.
class RunSeries
{
public:
    RunSeries(int count, bool isSteered) : count(count), isSteered(isSteered) {}

    std::vector<PlayedRun> Play(int mostFrames)
    {
        GameRun().Play(FrameOfOpenMenu + mostFrames,
                       [this](int frame)
                       {
                           if (frame >= FrameOfOpenMenu)
                               Look();
                       });
        return played;
    }

private:
    void Look()
    {
        GameplayController& controller = *GameplayController::GetInstance();
        const GameplayWorld* world = controller.GetWorld();
        if (!world)
        {
            if (std::exchange(isPlaying, false)) // he has shot off, and the run ended by itself
            {
                run.isWon = RunResults::GetInstance().isLabCompleted;
                played.push_back(run);
            }
            if (!controller.IsStarting() && int(played.size()) < count)
            {
                if (const char* upgrades = getenv("UPGRADES"))
                    GetProfile()->SetUpgradeLevels(atoi(upgrades), atoi(strchr(upgrades, ',') + 1));
                run = {.seed = uint32_t(played.size()) + 1};
                controller.StartRun({.lab = GetDefs<DefLab>().GetStoryLab(0), .seed = run.seed});
            }
            return;
        }
        isPlaying = true;
        if (isSteered)
            player.Update(*world);
        Note(*world);
        if (world->GetHeroController() && world->GetHeroController()->IsDead())
            End();
    }

    void Note(const GameplayWorld& world)
    {
        const WaveDirector& waves = world.GetWaves();
        if (getenv("TRACE"))
        {
            static const void* last = nullptr;
            static float health = 0;
            if (waves.GetCurrent() != last)
            {
                last = waves.GetCurrent();
                printf("%6.1f wave %s tier %d points %d speed %.1f\n", double(world.GetRunTime()),
                       last ? waves.GetCurrent()->wave->GetId().CString() : "-", waves.GetTier(),
                       const_cast<GameplayWorld&>(world).GetScore().GetPoints(),
                       double(world.GetHeroController()->GetVelocity().x));
            }
            if (world.GetHero() && world.GetHero()->GetHealth() != health)
                printf("%6.1f health %.0f -> %.0f y %.0f\n", double(world.GetRunTime()), double(health),
                       double(world.GetHero()->GetHealth()), double(world.GetHero()->GetPosition().y)),
                    health = world.GetHero()->GetHealth();
            if (waves.IsBossFight() && getenv("BOSS"))
            {
                static int n = 0;
                if (++n % 6 == 0)
                {
                    printf("  hero %.0f hp %.0f:", double(world.GetHero()->GetPosition().y), double(world.GetHero()->GetHealth()));
                    for (const auto& e : world.GetEntities())
                        if (!IsHeroSide(e->GetKind()) && e->IsAlive() && !e->GetDefinition()->damage.emits.empty())
                            printf(" %s (%.0f %.0f v %.0f %.0f)", e->GetDefinition()->GetId().CString(), double(e->GetPosition().x - world.GetHero()->GetPosition().x), double(e->GetPosition().y), double(e->GetVelocity().x - world.GetHeroController()->GetVelocity().x * 60), double(e->GetVelocity().y));
                    printf("\n");
                }
            }
        }
        run.seconds = world.GetRunTime();
        run.points = const_cast<GameplayWorld&>(world).GetScore().GetPoints();
        run.coins = const_cast<GameplayWorld&>(world).GetScore().GetCoins();
        run.waves = waves.GetCompletedWaves();
        run.distance = world.GetHero() ? world.GetHero()->GetPosition().x : run.distance;
        run.hasMetMiniboss |= waves.IsMinibossWave();
        run.hasMetBoss |= waves.IsBossFight();
        if (waves.IsBossFight())
        {
            run.bossSeconds += 1 / 60.0f;
            if (waves.GetBoss())
                run.bossHealth = waves.GetBoss()->GetHealthPercent();
        }
    }

    void End()
    {
        played.push_back(run);
        isPlaying = false;
        GameplayController::GetInstance()->End(GameplayController::EndReason::Die);
    }

    const int count;
    const bool isSteered;
    bool isPlaying = false;
    SimulatedPlayer player;
    PlayedRun run;
    std::vector<PlayedRun> played;
};
}

TEST(Run, Table)
{
    const char* n = getenv("RUNS");
    for (const PlayedRun& run : RunSeries(n ? atoi(n) : 5, !getenv("IDLE")).Play(getenv("FRAMES") ? atoi(getenv("FRAMES")) : 20000))
        printf("seed %2u: %5.1f s, %4d points, %3d coins, %2d waves, %6.0f units%s%s%s %.0f s boss %d%%\n", run.seed, run.seconds,
               run.points, run.coins, run.waves, run.distance, run.hasMetMiniboss ? ", mini boss" : "",
               run.hasMetBoss ? ", boss" : "", run.isWon ? ", won" : "", double(run.bossSeconds), run.bossHealth);
    fflush(stdout);
}
