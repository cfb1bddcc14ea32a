#include "game/defs/DefGameMode.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"
#include "tests/support/RunSeries.h"

using namespace Tavrel;

// Whole runs in the game as it is, played by nobody or by a player who dodges.
namespace
{
RunRequest InFirstLab(int number)
{
    return {.lab = GetDefs<DefLab>().GetStoryLab(0), .seed = uint32_t(number) + 1};
}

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
        EXPECT_LT(run.seconds, 40);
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
