/*
 * Tests the research roll without any screen, on a TestGame and a reward queue. Research(true)
 * takes five tokens for five plays at once and Research(false) takes one. The profile already has
 * the cards and coins when the call returns, and the queue keeps a bundle that tells what was
 * given, so the tests compare the two.
 */
#include "game/screens/gear/ResearchRoll.h"

#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <set>

using namespace Tavrel;

namespace
{
class ResearchRollTest : public testing::Test
{
protected:
    static int CountCards()
    {
        int cards = 0;
        for (const PowerupMeta& row : GetMetaTables()->powerups)
            cards += GetProfile()->powerups.GetCards(row.powerup.Get());
        return cards;
    }

    TestGame game;
    // Research isn't handed a queue but puts its bundle into this one, so the queue has to exist
    // before the call.
    RewardQueue queue;
};
}

TEST_F(ResearchRollTest, GivesWhatItShowsForItsPrice)
{
    PlayerProfile& profile = *GetProfile();
    profile.research.AddTokens(7, EarnReason::LevelRewards);
    const int coins = profile.wallet.Get(Currency::Coins);
    ASSERT_TRUE(ResearchRoll::Research(true));
    // Of 7 tokens, 5 are spent, and each of them counts as a play.
    EXPECT_EQ(profile.research.GetTokens(), 2);
    EXPECT_EQ(profile.research.GetPlays(), 5);

    const RewardBundle& bundle = *queue.GetFirst();
    int shownCards = 0;
    std::set<AsciiString> powerups;
    for (const GrantedReward& reward : bundle.rewards)
        if (reward.type == RewardType::Powerup)
        {
            shownCards += reward.amount;
            // insert() tells in `second` whether the id was new. Cards for the same powerup from
            // several plays must be added up in one reward.
            EXPECT_TRUE(powerups.insert(reward.id).second) << reward.id << " is there twice";
        }
    EXPECT_TRUE(bundle.isBulk);
    EXPECT_GT(shownCards, 0);
    EXPECT_EQ(CountCards(), shownCards);
    // The first reward of the bundle holds the coins.
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), coins + bundle.rewards[0].amount);

    // A refused research must leave the two tokens alone.
    EXPECT_FALSE(ResearchRoll::Research(true)) << "two tubes are too few";
    EXPECT_EQ(profile.research.GetTokens(), 2);
}

TEST_F(ResearchRollTest, SellsWhatAScriptHasPrepared)
{
    GetProfile()->research.AddTokens(1, EarnReason::LevelRewards);
    // A research bundle that already waits in the queue is handed out instead of a new roll. It
    // still costs a token, and no second bundle appears.
    queue.AddReward(queue.AddBundle(RewardSource::Research), {RewardType::Powerup, "magnet", 3});
    EXPECT_TRUE(ResearchRoll::Research(false));
    EXPECT_EQ(GetProfile()->research.GetTokens(), 0);
    EXPECT_EQ(queue.CountBundles(RewardSource::Research), 1);
    EXPECT_EQ(CountCards(), 3);
}

TEST_F(ResearchRollTest, FindsALegendaryCardForWhoeverWaitedLong)
{
    PlayerProfile& profile = *GetProfile();
    // Brings the counter up to the limit at which a legendary card is due.
    for (int i = 0; i < GetMetaTables()->gachaRarities[size_t(PowerupRarity::Legendary)].pityLimit; ++i)
        profile.research.IncrementRarityCounter(PowerupRarity::Legendary);
    for (int i = 0; i < 8; ++i)
        profile.research.IncrementPlays();
    profile.research.AddTokens(1, EarnReason::LevelRewards);
    ASSERT_TRUE(ResearchRoll::Research(false));
    EXPECT_GE(profile.powerups.GetLevel(GetDefs<DefPowerup>().FindById("cap_rain")), 0);
    // The find sets the counter back, but later draws of the same research may raise it again. It
    // is therefore compared with the number of draws and not with 0.
    EXPECT_LT(profile.research.GetRarityCounter(PowerupRarity::Legendary), GetMetaTables()->research.draws);
}
