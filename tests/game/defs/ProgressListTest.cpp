/*
 * Checks the lists of a player's progress, where an entry can exist before its thing is owned:
 * level -1 stands for cards without ownership, and ownership begins at level 0.
 */
#include "game/defs/ProgressList.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(ProgressList, KeepsCardsOfThingsThatAreNotOwned)
{
    const DefPowerup powerup;
    ProgressList<PowerupProgress> powerups;
    // Taking cards away creates no entry, and an existing count stops at 0: 5 - 10 leaves 0.
    AddCards(powerups, &powerup, -3);
    EXPECT_FALSE(powerups.Find(&powerup));

    AddCards(powerups, &powerup, 5);
    EXPECT_EQ(powerups.GetLevel(&powerup), -1);
    EXPECT_EQ(powerups.CountOwned(), 0);
    AddCards(powerups, &powerup, -10);
    EXPECT_EQ(powerups.Find(&powerup)->cards, 0);

    powerups.SetLevel(&powerup, 0);
    EXPECT_EQ(powerups.CountOwned(), 1);
}

TEST(ProgressList, BuildingsFillFromTheMomentTheyAreOwned)
{
    const DefFactoryBuilding open, locked;
    ProgressList<BuildingProgress> buildings;
    buildings.FindOrAdd(&open);
    buildings.FindOrAdd(&locked).isUnlocked = false;
    SetBuildingLevel(buildings, &open, 0, 1000);
    SetBuildingLevel(buildings, &locked, 0, 1000);
    EXPECT_EQ(buildings.Find(&open)->lastCollect, 1000);
    EXPECT_EQ(buildings.Find(&locked)->lastCollect, 0);

    SetBuildingLevel(buildings, &open, 1, 1500);
    // The new level at 1500 doesn't restart the filling, so it counts from 1000.
    EXPECT_EQ(buildings.Find(&open)->GetSecondsSinceCollect(1600), 600u);

    // A collect time of 1000 lies in the future at 900 and is pulled back; the second call finds
    // nothing left to change.
    EXPECT_TRUE(ClampCollectTimes(buildings, 900)); // the clock went back
    EXPECT_EQ(buildings.Find(&open)->GetSecondsSinceCollect(900), 0u);
    EXPECT_FALSE(ClampCollectTimes(buildings, 900));
}
