#include "game/defs/DefGameMode.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"
#include "tests/support/RunSeries.h"

using namespace Tavrel;

// Whole runs in the game as it is, played by nobody or by a player who dodges.
namespace
{
RunRequest InFirstLab(int number) { return {.lab = GetDefs<DefLab>().GetStoryLab(0), .seed = uint32_t(number) + 1}; }

template <typename Condition>
int Count(const std::vector<PlayedRun>& runs, Condition condition)
{
    return int(std::count_if(runs.begin(), runs.end(), condition));
}
}

TEST(Run, IsOverSoonForWhoeverDoesNothing)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    for (const PlayedRun& run : series.Play(10))
    {
        EXPECT_GT(run.seconds, 8);
        EXPECT_LT(run.seconds, 45);
    }
}

TEST(Run, IsWonWithThreeUpgradesAndSeldomBefore)
{
    constexpr int Runs = 10;
    const std::vector<PlayedRun> first = RunSeries(InFirstLab).Play(Runs);
    EXPECT_GE(Count(first, [](const PlayedRun& run) { return run.hasMetMiniboss; }), 6);
    EXPECT_GE(Count(first, [](const PlayedRun& run) { return run.hasMetBoss; }), 1);
    EXPECT_LE(Count(first, [](const PlayedRun& run) { return run.isWon; }), 5);

    RunSeries upgraded(InFirstLab);
    upgraded.onStart = [] { GetProfile()->SetUpgradeLevels(1, 2); };
    EXPECT_GE(Count(upgraded.Play(Runs), [](const PlayedRun& run) { return run.isWon; }), 6);
}

TEST(Run, LeadsOverOneMiniBossToTheBoss)
{
    struct Played
    {
        const DefWave* wave;
        std::optional<WavesType> kind;
        bool isBoss;
        int points;
    };
    std::vector<Played> waves;
    const WaveInstance* last = nullptr;
    RunSeries series(InFirstLab);
    int bossKudos = 0;
    series.onStart = [&]
    {
        GetProfile()->SetUpgradeLevels(15, 13);
        bossKudos = GetDefs<DefLab>().GetStoryLab(0)->bossKudos;
    };
    series.onPlaying = [&]
    {
        GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
        const WaveInstance* wave = world.GetWaves().GetCurrent();
        if (std::exchange(last, wave) != wave && wave)
            waves.push_back({wave->wave.Get(), wave->kind, wave->isBoss, world.GetScore().GetPoints()});
    };
    const std::vector<PlayedRun> runs = series.Play(1);
    ASSERT_TRUE(runs.size() == 1 && runs[0].isWon);

    const auto isMiniboss = [](const Played& played) { return played.kind == WavesType::Miniboss; };
    EXPECT_EQ(std::count_if(waves.begin(), waves.end(), isMiniboss), 1);
    EXPECT_EQ(std::adjacent_find(waves.begin(), waves.end(),
                                 [](const Played& a, const Played& b) { return a.wave == b.wave; }),
              waves.end());
    ASSERT_GT(waves.size(), 10u);
    const Played& announcement = waves[waves.size() - 2];
    EXPECT_EQ(announcement.kind, WavesType::Preboss);
    EXPECT_GE(announcement.points, bossKudos);
    EXPECT_TRUE(waves.back().isBoss);
}

TEST(Run, GivesAPowerupForItsTimeAndMoreForWhatItBrings)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    float seconds = 0;
    series.onPlaying = [&]
    {
        GameplayController& controller = *GameplayController::GetInstance();
        GameplayWorld& world = *controller.GetWorld();
        RunPowerups& powerups = world.GetPowerups();
        const DefPowerup* magnet = GetDefs<DefPowerup>().FindById("magnet");
        if (world.GetRunTime() < 1)
            return;
        GetProfile()->SetPowerupLevel(magnet, 3);
        powerups.Give(magnet);
        ASSERT_EQ(powerups.GetActive(), magnet);
        EXPECT_FLOAT_EQ(powerups.GetDuration(), magnet->duration + 3 * magnet->extraDurationPerUpgrade);

        const int coins = world.GetScore().GetCoins(RunScore::CoinSource::Powerup);
        world.GetScore().AddCoins(100);
        EXPECT_EQ(world.GetScore().GetCoins(RunScore::CoinSource::Powerup) - coins,
                  int(100 * (magnet->coinsFactor + 3 * magnet->extraCoinsFactor)));
        const float duration = powerups.GetDuration();
        world.GetHero()->isInvulnerable = true;
        for (seconds = 0; powerups.GetActive() && seconds < 60; seconds += RunClock::Step)
            controller.Update(RunClock::Step);
        EXPECT_NEAR(seconds, duration, 0.1f);
        controller.End(GameplayController::EndReason::Quit);
    };
    series.Play(1);
    EXPECT_GT(seconds, 0);
}

TEST(Run, IsTheSameForTheSameSeedAndTouches)
{
    const auto play = [] { return RunSeries([](int) { return RunRequest{.seed = 7}; }).Play(1); };
    const std::vector<PlayedRun> run = play();
    ASSERT_EQ(run.size(), 1u);
    EXPECT_EQ(run, play());
}

TEST(Run, CoversTheSameDistanceAtEveryFrameRate)
{
    std::vector<float> distances;
    RunSeries series([](int) { return RunRequest{.seed = 3}; });
    series.isSteered = false;
    series.onPlaying = [&]
    {
        constexpr int Seconds = 15;
        constexpr int Rates[] = {30, 60, 144};
        GameplayController& controller = *GameplayController::GetInstance();
        const int rate = Rates[distances.size()];
        for (int frame = 0; frame < Seconds * rate; ++frame)
            controller.Update(1.0f / float(rate));
        distances.push_back(controller.GetWorld()->GetHero()->GetPosition().x);
        controller.End(GameplayController::EndReason::Quit);
    };
    series.Play(3);
    ASSERT_EQ(distances.size(), 3u);
    EXPECT_GT(distances[0], 1000);
    EXPECT_NEAR(distances[0], distances[1], 7);
    EXPECT_NEAR(distances[2], distances[1], 7);
}

TEST(Run, EndsByTheRulesOfEachGameMode)
{
    constexpr int Runs = 14;
    int ended = 0;
    RunSeries series(
        [](int number) // the boss rush first
        {
            const DefList<DefGameMode>& modes = GetDefs<DefGameMode>();
            if (number == 0)
                return RunRequest{.kind = RunKind::BossRush, .seed = 1};
            return RunRequest{.gameMode = &modes[size_t(number - 1) % modes.GetCount()], .seed = 1};
        });
    series.isSteered = false;
    series.onEnded = [&]
    {
        EXPECT_EQ(RunResults::GetInstance().gameMode, GameplayController::GetInstance()->GetRequest().gameMode);
        ++ended;
    };
    series.Play(Runs);
    EXPECT_EQ(ended, Runs);
}

// Whoever ends the program right after a run has what it has brought.
TEST(Run, GivesWhatItHasBroughtOnceAndSavesIt)
{
    int coins = 0;
    RunSeries series(InFirstLab);
    series.onStart = [&]
    {
        GetProfile()->SetSaveAllowed(true);
        coins = GetProfile()->GetCurrency(Currency::Coins);
    };
    series.onEnded = [&]
    {
        GameplayController::GetInstance()->End(GameplayController::EndReason::Win); // too late
        coins += RunResults::GetInstance().coins;
        EXPECT_EQ(GetProfile()->GetCurrency(Currency::Coins), coins);
        PlayerProfile saved;
        saved.Load(GetProfile()->GetSlot(), false);
        EXPECT_EQ(saved.GetCurrency(Currency::Coins), coins);
    };
    series.Play(3);
    EXPECT_GT(coins, 0);
}
