#include "platform/services/GameService.h"
#include "platform/services/Notifications.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace Services;

TEST(GameService, KeepsTheBestScores)
{
    constexpr int64_t Sunday = 1767571200 - 1, Monday = Sunday + 1; // in January 2026
    const TestFolder folder;
    {
        GameService service(folder / "scores.json");
        for (const int score : {5, 9, 7})
            for (const char* board : {"all", "week"})
                service.SubmitScore(board, score, Sunday, board == std::string("week"));
        service.ReportAchievement("first");
    }
    GameService service(folder / "scores.json");
    service.SubmitScore("all", 3, Monday);
    service.SubmitScore("week", 3, Monday, true);
    EXPECT_EQ(service.GetScores().at("all").best, 9);
    EXPECT_EQ(service.GetScores().at("week").best, 3);
    EXPECT_EQ(service.GetAchievements(), std::set<std::string>{"first"});
}

TEST(SavedFile, SurvivesDamage)
{
    const TestFolder folder;
    for (const char* contents : {"{", "[1, \"x\", {\"product\": 7}, {}]", "{\"scores\": 3, \"achievements\": {}}",
                                 "{\"scores\": {\"a\": 3, \"b\": {\"best\": \"x\"}}}", "", "7"})
    {
        std::ofstream(folder / "file.json") << contents;
        EXPECT_TRUE(GameService(folder / "file.json").GetScores().empty());
        std::ofstream(folder / "file.json") << contents;
        EXPECT_TRUE(Notifications("Game", folder / "file.json").GetPending().empty());
    }
    EXPECT_TRUE(std::filesystem::exists(folder / "file.json.damaged"));
}
