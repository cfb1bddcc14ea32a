#include "platform/services/GameService.h"
#include "platform/services/Notifications.h"
#include "platform/services/Store.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace Services;

TEST(Store, KeepsWhatWasPaidUntilItIsFinished)
{
    using State = Store::Payment::State;
    const TestFolder folder;
    const auto prices = [](const std::string&) { return 1.0f; };
    for (const State state : {State::Purchased, State::Failed, State::Deferred})
    {
        Store store(prices, folder / "store.json");
        store.outcome = state;
        store.AddPayment("gems" + std::to_string(int(state)));
        EXPECT_EQ(store.GetPayments().back().state, State::Purchasing); // nothing is paid that could still be lost
    }
    {
        Store store(prices, folder / "store.json");
        ASSERT_EQ(store.GetPayments().size(), 2u);
        EXPECT_EQ(store.GetPayments()[0].state, State::Purchased);
        EXPECT_EQ(store.GetPayments()[1].state, State::Deferred);
        store.FinishPayment(store.GetPayments()[0].number);
    }
    EXPECT_EQ(Store(prices, folder / "store.json").GetPayments().size(), 1u);

    Store full(prices, "/proc/store.json"); // nothing can be written there
    full.AddPayment("gems");
    for (int i = 0; i < 1000 && full.GetPayments()[0].state == State::Purchasing; ++i, full.Update())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(full.GetPayments()[0].state, State::Failed);
}

TEST(GameService, KeepsEachPlayersBestScores)
{
    using Ranking = GameService::Ranking;
    constexpr int64_t Sunday = 1767571200 - 1, Monday = Sunday + 1; // in January 2026
    const TestFolder folder;
    {
        GameService service(folder / "scores.json");
        for (const int score : {5, 9, 0, 7})
            for (const auto& [board, ranking] :
                 {std::pair{"all", Ranking::Highest}, {"week", Ranking::HighestOfWeek}, {"time", Ranking::Lowest}})
                service.SubmitScore(board, ranking, "ana", score, Sunday);
        service.ReportAchievement("first");
    }
    GameService service(folder / "scores.json");
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Sunday), 9);
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Monday), 0);
    service.SubmitScore("week", Ranking::HighestOfWeek, "ana", 3, Monday);
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Monday), 3);
    EXPECT_EQ(service.GetScore("all", Ranking::Highest, "ana", Monday), 9);
    EXPECT_EQ(service.GetScore("all", Ranking::Highest, "ben", Monday), 0);
    EXPECT_EQ(service.GetScore("time", Ranking::Lowest, "ana", Monday), 5);
    EXPECT_EQ(service.GetAchievements(), std::set<std::string>{"first"});
}

TEST(SavedFile, SurvivesDamage)
{
    const TestFolder folder;
    for (const char* contents : {"{", "[1, \"x\", {\"product\": 7}, {}]", "{\"scores\": 3, \"achievements\": {}}",
                                 "{\"scores\": {\"a\": 3, \"b\": {\"best\": \"x\"}}}", "", "7"})
    {
        std::ofstream(folder / "file.json") << contents;
        EXPECT_TRUE(Store([](const std::string&) { return 1.0f; }, folder / "file.json").GetPayments().empty());
        std::ofstream(folder / "file.json") << contents;
        EXPECT_EQ(GameService(folder / "file.json").GetScore("a", GameService::Ranking::Highest, "b", 0), 0);
        std::ofstream(folder / "file.json") << contents;
        EXPECT_TRUE(Notifications("Game", folder / "file.json").GetPending().empty());
    }
    EXPECT_TRUE(std::filesystem::exists(folder / "file.json.damaged"));
}
