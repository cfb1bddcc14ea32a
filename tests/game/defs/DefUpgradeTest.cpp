/*
 * Checks that an upgrade without levels gives 0, and that levels outside the list count as its
 * first or last.
 */
#include "game/defs/DefUpgrade.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(DefUpgrade, HasTheLastValueBeyondItsLevels)
{
    DefUpgrade upgrade;
    upgrade.type = DefUpgrade::Type::BulletsMain;
    EXPECT_EQ(upgrade.GetLevelValue(7), 0);
    upgrade.levels.resize(3);
    for (auto [level, bullets] : {std::pair{-1, 2}, {0, 2}, {2, 4}, {7, 4}})
        EXPECT_EQ(upgrade.GetLevelValue(level), bullets) << level;
}
