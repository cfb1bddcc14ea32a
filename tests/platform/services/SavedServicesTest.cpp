/*
 * Checks what the store, the game service and the notifications keep in their JSON files. A
 * service is made, used and destroyed, and another one on the same file then shows what was really
 * saved, as after a restart of the program. The last two tests treat the three services alike: a
 * file that can't be read is moved aside under the ending .damaged, and files written by the
 * services themselves must not be.
 */
#include "platform/services/GameService.h"
#include "platform/services/Notifications.h"
#include "platform/services/Store.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace Services;

TEST(Store, KeepsPaidPurchasesUntilTheyAreFinished)
{
    using State = Store::Payment::State;
    const TestFolder folder;
    const auto prices = [](const std::string&) { return 1.0f; };
    // All three rounds share one file, so each store also loads what the earlier ones left. The
    // number in the product's name keeps the payments apart.
    for (const State state : {State::Purchased, State::Failed, State::Deferred})
    {
        Store store(prices, folder / "store.json");
        store.outcome = state;
        store.AddPayment("gems" + std::to_string(int(state)));
        EXPECT_EQ(store.GetPayments().back().state, State::Purchasing); // nothing is paid that could still be lost
    }
    {
        Store store(prices, folder / "store.json");
        // Of the three payments the failed one isn't kept, and the others come back in the order
        // in which they were made.
        ASSERT_EQ(store.GetPayments().size(), 2u);
        EXPECT_EQ(store.GetPayments()[0].state, State::Purchased);
        EXPECT_EQ(store.GetPayments()[1].state, State::Deferred);
        store.FinishPayment(store.GetPayments()[0].number);
    }
    // The finished payment is gone for good; the deferred one stays.
    EXPECT_EQ(Store(prices, folder / "store.json").GetPayments().size(), 1u);

    Store full(prices, "/proc/store.json"); // nothing can be written there
    full.AddPayment("gems");
    // The outcome arrives through Update, so it is called between the checks, for about a second
    // at most. As the payment can't be saved, it has to fail rather than count as paid.
    for (int i = 0; i < 1000 && full.GetPayments()[0].state == State::Purchasing; ++i, full.Update())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(full.GetPayments()[0].state, State::Failed);
}

TEST(GameService, KeepsEachPlayersBestScores)
{
    using Ranking = GameService::Ranking;
    // One second apart, on either side of the midnight in UTC at which a new week begins.
    constexpr int64_t Sunday = 1767571200 - 1, Monday = Sunday + 1; // in January 2026
    const TestFolder folder;
    {
        GameService service(folder / "scores.json");
        // The best score, 9, is followed by lower ones that must not replace it. The 0 counts as
        // no score: the lowest is expected to be 5.
        for (const int score : {5, 9, 0, 7})
            for (const auto& [board, ranking] :
                 {std::pair{"all", Ranking::Highest}, {"week", Ranking::HighestOfWeek}, {"time", Ranking::Lowest}})
                service.SubmitScore(board, ranking, "ana", score, Sunday);
        service.ReportAchievement("first");
    }
    GameService service(folder / "scores.json");
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Sunday), 9);
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Monday), 0);
    // Lower than last week's 9, but the first score of a new week and thus its best.
    service.SubmitScore("week", Ranking::HighestOfWeek, "ana", 3, Monday);
    EXPECT_EQ(service.GetScore("week", Ranking::HighestOfWeek, "ana", Monday), 3);
    EXPECT_EQ(service.GetScore("all", Ranking::Highest, "ana", Monday), 9);
    EXPECT_EQ(service.GetScore("all", Ranking::Highest, "ben", Monday), 0);
    EXPECT_EQ(service.GetScore("time", Ranking::Lowest, "ana", Monday), 5);
    EXPECT_EQ(service.GetAchievements(), std::set<std::string>{"first"});
}

TEST(SavedFile, KeepsWhatItsServiceCannotRead)
{
    const TestFolder folder;
    const std::filesystem::path file = folder / "file.json", aside = folder / "file.json.damaged";
    // Lets one of the three services open the file and checks that it starts out empty instead of
    // failing.
    const auto load = [&](int service)
    {
        if (service == 0)
            EXPECT_TRUE(Store([](const std::string&) { return 1.0f; }, file).GetPayments().empty());
        if (service == 1)
            EXPECT_EQ(GameService(file).GetScore("a", GameService::Ranking::Highest, "b", 0), 0);
        if (service == 2)
            EXPECT_TRUE(Notifications("Game", file).GetPending().empty());
    };
    // Broken JSON, valid JSON of the wrong shape, an empty file and a bare number: none of them is
    // a file of any of the three services.
    for (const char* contents : {"{", "[1, \"x\", {\"product\": 7}, {}]", "{\"scores\": 3, \"achievements\": {}}",
                                 "{\"scores\": {\"a\": 3, \"b\": {\"best\": \"x\"}}}", "", "7"})
        for (int service = 0; service < 3; ++service)
        {
            std::ofstream(file) << contents;
            load(service);
            std::string kept;
            std::getline(std::ifstream(aside), kept);
            EXPECT_EQ(kept, contents) << service;
            // A copy left here could make the next service pass without having kept anything.
            std::filesystem::remove(aside);
        }
    std::filesystem::remove(file);
    for (int service = 0; service < 3; ++service)
    {
        // A folder under the file's name can't be read as a file either and has to be moved aside
        // as a whole.
        std::filesystem::create_directory(file);
        load(service);
        EXPECT_TRUE(std::filesystem::is_directory(aside)) << service;
        std::filesystem::remove_all(aside);
    }
}

TEST(SavedFile, OnlyKeepsDamagedFiles)
{
    const TestFolder folder;
    // The first round finds no files, and the later ones read what the round before has written.
    // The scores 10, 11 and 12 give each round a new best to save.
    for (int i = 0; i < 3; ++i)
    {
        Store store([](const std::string&) { return 1.0f; }, folder / "store.json");
        store.AddPayment("gems");
        GameService service(folder / "scores.json");
        service.SubmitScore("board", GameService::Ranking::Highest, "ana", 10 + i, 1'700'000'000);
        service.ReportAchievement("first");
        Notifications notifications("Game", folder / "notifications.json");
        notifications.Schedule({std::to_string(i), "text", 1'700'000'000, {{"deep_link", "canvas_map"}}});
        notifications.Schedule({"x", "text", 0, {}});
    }
    // A file wrongly taken for damaged would end in .damaged, and any other leftover would show
    // here as well.
    for (const auto& entry : std::filesystem::directory_iterator(folder / ""))
        EXPECT_EQ(entry.path().extension(), ".json");
}
