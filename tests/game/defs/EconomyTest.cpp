/*
 * Lets simulated players spend what the project's own tables pay them, and keeps the pace of their
 * purchases between two bounds. A change to the tables that makes progress too slow or too quick
 * fails here.
 */
#include "engine/core/Random.h"
#include "tests/support/TablePlayer.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(Economy, LeadsToTheLastJetpackWithoutALongWait)
{
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    TablePlayer player(*GetMetaTables());
    player.PlayRun();
    EXPECT_GE(player.upgrades, 1) << "the first run pays an upgrade";
    while (player.beatenLabs == 0 && player.runs < 100)
        player.PlayRun();
    EXPECT_GE(player.runs, 4) << "the first boss isn't a gift";
    EXPECT_LE(player.runs, 12) << "nor a wall";
    // The limit keeps a dead end from looping forever; reaching 400 therefore means that the
    // player never got everything.
    while (!player.OwnsEverything() && player.runs < 400)
    {
        player.PlayRun();
        ASSERT_LE(player.runsWithoutPurchase, 10) << "in run " << player.runs;
    }
    EXPECT_GE(player.runs, 100);
    EXPECT_LT(player.runs, 400) << "there is a dead end";
}

TEST(Economy, HasSomethingToSaveForOnEachOfSixtyDays)
{
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    // A fixed seed gives the same sixty days each time, so a failure comes from the tables or the
    // rules, not from luck.
    Random::GetGlobal().Seed(1);
    DailyPlayer player(*GetMetaTables());
    while (player.days < 60)
    {
        player.PlayDay();
        ASSERT_LE(player.daysWithoutPurchase, 2) << "on day " << player.days;
    }
    EXPECT_GE(player.GetOwnedPart(), 0.65f) << "there is too little to get";
    EXPECT_LE(player.GetOwnedPart(), 0.8f) << "too little is left to wish for";
}
