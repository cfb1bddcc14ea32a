/*
 * Checks in which order a bag hands out its weighted entries, what it does when some are excluded,
 * and how its state carries over into another bag. Entry i holds the value i, so a drawn value
 * also serves as an index into the saved state.
 */
#include "game/defs/RandomBag.h"

#include <gtest/gtest.h>

#include <set>

using namespace Tavrel;

namespace
{
RandomBag<int> MakeBag(int count)
{
    RandomBag<int> bag;
    for (int i = 0; i < count; ++i)
        bag.Add(i, std::to_string(i).c_str(), 100);
    return bag;
}
}

TEST(RandomBag, DrawsAllBeforeRepeatingAny)
{
    Random random(1);
    for (int round = 0; round < 50; ++round)
    {
        RandomBag<int> bag = MakeBag(4);
        std::set<int> first;
        int last = -1;
        for (int draw = 0; draw < 20; ++draw)
        {
            const int value = *bag.Draw({}, random);
            // This also covers the seam between rounds: the fifth draw may repeat an earlier
            // value, but not the fourth.
            EXPECT_NE(value, last);
            last = value;
            if (draw < 4)
                first.insert(value);
        }
        EXPECT_EQ(first.size(), 4u);
    }
}

TEST(RandomBag, RepeatsTheLastOneOnlyIfNothingElseIsAllowed)
{
    RandomBag<int> bag = MakeBag(3);
    EXPECT_EQ(bag.Draw({0, 1}), 2);
    EXPECT_EQ(bag.Draw({0, 1}), 2);
    EXPECT_EQ(bag.Draw({0, 1, 2}), std::nullopt);
    EXPECT_EQ(RandomBag<int>().Draw(), std::nullopt);
}

TEST(RandomBag, ContinuesFromASavedStateWithTheSameEntries)
{
    RandomBag<int> bag = MakeBag(3);
    const int drawn = *bag.Draw();
    const SavedBag saved = bag.Save();

    RandomBag<int> same = MakeBag(3);
    same.Restore(saved);
    EXPECT_EQ(same.Save(), saved);
    RandomBag<int> grown = MakeBag(4);
    grown.Restore(saved);
    // The fourth entry is unknown to the saved state. The drawn entry has its full weight here,
    // yet the next three draws must still avoid it.
    EXPECT_EQ(grown.Save()[size_t(drawn)].startWeight, 100);
    EXPECT_EQ(grown.Save()[size_t(drawn)].weight, 100);
    for (int i = 0; i < 3; ++i)
        EXPECT_NE(grown.Draw(), drawn);
}
