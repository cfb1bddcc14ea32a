/*
 * Checks that rewards reach the profile as soon as they are queued, while the bundles remain for
 * the screens to show one after the other. A bundle lists just what the player really got, so
 * something already owned is left out, and a level without anything new gets no bundle. Level
 * rewards come from the meta tables, which one test changes for its own purposes. The game is
 * built before the queue, since the queue works on its profile.
 */
#include "game/profile/RewardQueue.h"

#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Tavrel;

namespace
{
class RewardQueueTest : public testing::Test
{
protected:
    TestGame game;
    RewardQueue queue;
};
}

TEST_F(RewardQueueTest, GivesAtOnceWhatThePlayerLacks)
{
    RewardBundle& bundle = queue.AddBundle(RewardSource::Script);
    const int coins = GetProfile()->wallet.Get(Currency::Coins);
    const Reward badge{RewardType::Badge, "gem_nose", 1};
    // The badge comes twice, but the second one is owned by then. Gold and one badge make two
    // entries.
    for (const Reward& reward : {Reward{RewardType::Gold, {}, 70}, badge, badge})
        queue.AddReward(bundle, reward);

    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins + 70);
    EXPECT_TRUE(GetProfile()->badges.IsUnlocked(GetDefs<DefBadge>().FindById("gem_nose")));
    EXPECT_EQ(bundle.rewards.size(), 2u) << "the badge can be had once";
}

TEST_F(RewardQueueTest, ShowsABundleForEachLevelInOrder)
{
    // The range leaves out its upper end: from 5 to 5 is no level at all, and from 0 to 2 are the
    // entries 0 and 1.
    queue.AddLevelRewards(5, 5, 0);
    EXPECT_EQ(queue.GetFirst(), nullptr);

    queue.AddLevelRewards(0, 2, 0);
    EXPECT_EQ(queue.CountBundles(RewardSource::LevelUp), 2);
    for (const XpLevelMeta& level : {GetMetaTables()->xpLevels[0], GetMetaTables()->xpLevels[1]})
    {
        ASSERT_TRUE(queue.GetFirst());
        ASSERT_EQ(queue.GetFirst()->rewards.size(), 1u);
        EXPECT_EQ(queue.GetFirst()->rewards[0], level.rewards[0]);
        // GetFirst keeps returning the same bundle until it is removed.
        queue.Remove(queue.GetFirst());
    }
}

TEST_F(RewardQueueTest, ShowsNothingForALevelWhoseRewardIsOwned)
{
    const auto& levels = GetMetaTables()->xpLevels;
    const auto unlocks =
        std::find_if(levels.begin(), levels.end(),
                     [](const XpLevelMeta& level) { return level.rewards[0].type == RewardType::Badge; });
    ASSERT_NE(unlocks, levels.end());
    const int level = int(unlocks - levels.begin());
    queue.AddLevelRewards(level, level + 1, 0);
    EXPECT_EQ(queue.CountBundles(RewardSource::LevelUp), 1);
    // The first call has given the badge, so the same level has nothing new this time and the
    // count stays at 1.
    queue.AddLevelRewards(level, level + 1, 0);
    EXPECT_EQ(queue.CountBundles(RewardSource::LevelUp), 1);
}

TEST_F(RewardQueueTest, BringsBackLostUnlocksButNoneForPrestigeWithoutIt)
{
    const Reward badge{RewardType::Badge, "gem_nose", 1};
    const Reward forPrestige{RewardType::Badge, "rubber_soles", 1};
    auto& levels = GetMetaTables()->xpLevels;
    levels[0].rewards = levels[1].rewards = {badge, forPrestige};
    PlayerProfile& profile = *GetProfile();
    // This is enough experience for the second entry, so both changed levels lie within reach.
    profile.wallet.Add(Currency::XP, levels[1].xp, EarnReason::LevelRewards);
    ASSERT_GE(profile.experience.GetLevel(), 1);
    const auto owns = [&](const Reward& reward)
    { return profile.badges.IsUnlocked(GetDefs<DefBadge>().FindById(reward.id)); };

    // The experience was added without any level rewards, so both badges are missing. The second
    // one needs prestige and is held back until the player has it.
    queue.RegrantLevelUnlocks();
    EXPECT_TRUE(owns(badge));
    EXPECT_FALSE(owns(forPrestige));

    profile.story.SetPrestige(1);
    queue.RegrantLevelUnlocks();
    EXPECT_TRUE(owns(forPrestige));
}

TEST_F(RewardQueueTest, KnowsTheLookOfEveryRewardInTheTables)
{
    for (const XpLevelMeta& level : GetMetaTables()->xpLevels)
        for (const Reward& reward : level.rewards)
            if (reward.type != RewardType::None)
            {
                const RewardLook look = DescribeReward(reward);
                EXPECT_EQ(look.type, reward.type) << "level " << level.level << ": " << reward.id;
                EXPECT_NE(look.value, "0") << "screens would look for a text with this key";
            }
}
