/*
 * Tests single parts of the profile without a game or a save file. A small context supplies the
 * time and takes note of requests to save; the wallet is built on it, and the tests build further
 * parts on both. The definitions are empty objects here, told apart by their addresses.
 */
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Wallet.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
class Context : public ProfileContext
{
public:
    Context() : ProfileContext(1000) {}
    // Both clocks get the same time, so it doesn't matter which of them a part asks.
    void SetNow(int64_t time) { steadyClock.Update(0, now = time); }
    bool TakeSaveRequest() { return std::exchange(isSaveRequested, false); }
};

class ProfilePartsTest : public testing::Test
{
protected:
    Context context;
    PlayStatistics statistics;
    Wallet wallet{context, statistics};
};
}

TEST_F(ProfilePartsTest, CardsOfPowerupsThatAreNotOwnedAreKept)
{
    const DefPowerup powerup;
    Powerups powerups(context, wallet);
    powerups.AddCards(&powerup, 5);
    EXPECT_EQ(powerups.GetLevel(&powerup), -1);
    EXPECT_EQ(powerups.CountUnlocked(), 0);
    // Taking ten of five cards leaves 0, not -5.
    powerups.RemoveCards(&powerup, 10);
    EXPECT_EQ(powerups.GetCards(&powerup), 0);

    powerups.SetLevel(&powerup, 0);
    EXPECT_EQ(powerups.CountUnlocked(), 1);
}

TEST_F(ProfilePartsTest, BuildingsFillOnceTheyAreOwned)
{
    const DefFactoryBuilding open, locked;
    const Experience experience(wallet);
    GameSections sections(context);
    sections.SetDiscovered(GameSection::Factory, true);
    Factory factory(context, wallet, experience, sections);
    factory.SetUnlocked(&locked, false);
    factory.SetLevel(&open, 0);
    factory.SetLevel(&locked, 0);
    EXPECT_EQ(factory.SecondsSinceCollect(&open), 0);
    // No filling has begun in the locked building, so its seconds count from 0, which gives 1000.
    EXPECT_EQ(factory.SecondsSinceCollect(&locked), 1000);

    context.SetNow(1600);
    // A higher level doesn't restart the filling: it began at 1000, and 1600 - 1000 is 600.
    factory.SetLevel(&open, 1);
    EXPECT_EQ(factory.SecondsSinceCollect(&open), 600);
}

TEST_F(ProfilePartsTest, ThePartsOfTwoProfilesCanBeAssigned)
{
    Context other;
    Wallet itsWallet(other, statistics);
    itsWallet.Set(Currency::Coins, 70);
    wallet = itsWallet;
    EXPECT_EQ(wallet.Get(Currency::Coins), 70);
    GameSections sections(context);
    // Assignment takes over the values but not the link to the other context, as the save request
    // below shows.
    sections = GameSections(other);
    sections.SetUnlocked(GameSection::Shop, true);
    EXPECT_TRUE(context.TakeSaveRequest()) << "it still belongs to its own profile";
    EXPECT_FALSE(other.TakeSaveRequest());
}
