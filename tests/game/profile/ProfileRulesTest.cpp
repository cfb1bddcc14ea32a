/*
 * Checks the rules of the profile by playing them through: a test changes some parts, moves the
 * clock with PassTime, lets the parts catch up and compares what the player has then. The tests
 * bring energy up to date with Refill, the shop with Update and the calendar with AdvanceDay,
 * while the factory's stock follows from the time at which it is asked for. Many of them are about
 * a clock that is wrong or turned on purpose, which may neither give things again and again nor
 * lock the player out. Tests that change a record of the shared content put it back, as later
 * tests use the same one.
 */
#include "game/defs/DefBadge.h"
#include "game/defs/DefChallengeSet.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/game/profile/ProfileFixture.h"

#include <gmock/gmock.h>

#include <set>

using namespace Tavrel;

namespace
{
class ProfileRulesTest : public ProfileFixture
{
};
}

TEST_F(ProfileRulesTest, BalancesNeverBecomeNegative)
{
    PlayerProfile& profile = *GetProfile();
    std::vector<std::string> account;
    // Collects each booking as a line of text, so that order, sign, amount and reason can be
    // compared in one go at the end.
    const Event<const Transaction&>::Listener listener = [&](const Transaction& each)
    {
        account.push_back(
            Format("{0} {1} {2} {3}", each.isSpent ? "-" : "+", each.amount, each.currency, each.reason).CString());
    };
    profile.onTransaction.Add(listener);
    profile.wallet.Add(Currency::Coins, 100, EarnReason::MissionComplete);
    // There are 200 coins, 100 from the start and 100 earned, and 250 are spent. The balance stops
    // at 0, but the statistics and the transaction still name the full 250.
    profile.wallet.Spend(Currency::Coins, CoinsOfNewPlayers + 150, SpendReason::JetpackUpgrade);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), 0);
    EXPECT_EQ(profile.wallet.GetSpent(Currency::Coins), CoinsOfNewPlayers + 150);
    profile.wallet.Add(Currency::Coins, INT32_MAX, EarnReason::EndRace);
    // The balance is at the largest value already, so ten more must leave it there and not
    // overflow into a negative one.
    profile.wallet.Add(Currency::Coins, 10, EarnReason::EndRace);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), INT32_MAX);
    profile.materials.Spend(2, 5, SpendReason::BadgeUpgrade);
    EXPECT_EQ(profile.materials.Get(2), 0);
    // The two placeholders stand for the two large earnings. Materials report to the same event as
    // the wallet, with a letter as their currency.
    EXPECT_THAT(account, testing::ElementsAre("+ 100 coins mission_complete", "- 250 coins jetpack_upgrade", testing::_,
                                              testing::_, "- 5 C badge_upgrade"));

    // Experience is kept as a currency of the wallet, so adding it there raises the level. At the
    // top, progress has to read 100 and the rest 0, although there is no next level to measure
    // against.
    profile.wallet.Add(Currency::XP, INT32_MAX, EarnReason::EndRace);
    EXPECT_EQ(profile.experience.Get(), profile.experience.GetMax());
    EXPECT_EQ(profile.experience.GetLevelProgress(), 100);
    EXPECT_EQ(profile.experience.GetForNextLevel(), 0);
}

TEST_F(ProfileRulesTest, EnergyRefills)
{
    PlayerProfile& profile = *GetProfile();
    const EnergyMeta& meta = GetMetaTables()->energy;
    const int64_t interval = meta.refillMinutes * 60;
    profile.energy.Add(meta.max, EarnReason::AdShop); // more than the maximum
    PassTime(Day);
    // While energy is full, no refill is running. If the day that has just passed counted, the
    // Refill below would give energy back at once.
    profile.energy.Spend(profile.energy.Get()); // the refill starts now, not a day ago
    profile.energy.Refill();
    EXPECT_EQ(profile.energy.Get(), 0);

    // Two and a half intervals give two refills, and the half that is left over goes on counting
    // towards the third instead of being lost.
    PassTime(2 * interval + interval / 2);
    profile.energy.Refill();
    EXPECT_EQ(profile.energy.Get(), 2 * meta.unitsPerRefill);
    EXPECT_EQ(profile.energy.SecondsUntilNext(), interval - interval / 2);
    // A year would give far more than fits; the refill stops at the maximum.
    PassTime(365 * Day);
    profile.energy.Refill();
    EXPECT_EQ(profile.energy.Get(), meta.max);
}

TEST_F(ProfileRulesTest, ABadgeFillsOnlyOneSlot)
{
    PlayerProfile& profile = *GetProfile();
    const DefBadge& first = GetDefs<DefBadge>()[0];
    const DefBadge& second = GetDefs<DefBadge>()[1];
    profile.badges.Equip(0, &first, false);
    profile.badges.Equip(2, &second, false);
    // The second badge is in slot 2 already, so the two change places: it moves to slot 0, and the
    // first badge goes to slot 2 instead of being dropped.
    profile.badges.Equip(0, &second, true);
    EXPECT_EQ(profile.badges.GetSlot(0).badge, &second);
    EXPECT_EQ(profile.badges.GetSlot(2).badge, &first);
    EXPECT_EQ(profile.badges.GetValue(&first), 0) << "it isn't owned";
    profile.badges.SetLevel(&first, MaxUpgradeLevel);
    // The value varies by the badge's spread around its maximum, and the small addition allows for
    // rounding.
    EXPECT_NEAR(profile.badges.GetValue(&first), first.max, first.spread + 0.001f);
}

TEST_F(ProfileRulesTest, SeasonsUnlockTokensDailyAndMissionsTwiceADay)
{
    PlayerProfile& profile = *GetProfile();
    const DefEvent* spring = &GetDefs<DefEvent>()[0]; // began an hour ago
    Seasons::Supply supply;
    EXPECT_FALSE(profile.seasons.GetCurrent(&supply)) << "the factory isn't open";
    // A season needs both, the open factory and the finished onboarding, before GetCurrent returns
    // it.
    profile.sections.SetUnlocked(GameSection::Factory, true);
    profile.isOnboardingFinished = true;
    ASSERT_EQ(profile.seasons.GetCurrent(&supply), spring);
    // The first day's 15 tokens are there. The season began an hour ago, so the next ones come
    // after 24 - 1 hours.
    EXPECT_EQ(supply.available, 15);
    EXPECT_EQ(supply.secondsUntilMore, 23 * Hour);
    // The tables are handed out as const, and this one is shared by the suite, so the switch has
    // to be turned on again below.
    auto& events = const_cast<DefEventsList&>(GetDefs<DefEvent>());
    events.isEnabled = false;
    EXPECT_FALSE(profile.seasons.GetCurrent());
    events.isEnabled = true;
    EXPECT_EQ(profile.seasons.GetDay(spring), 1);

    PassTime(2 * Day);
    // 49 hours after the start the third day is running, which has unlocked 3 * 15 = 45 tokens. 20
    // of them are collected, so 25 are left. GetDay counts in steps of twelve hours: 49 / 12 is 4,
    // and counting from 1 makes it 5.
    profile.seasons.SetCurrency(spring, 20);
    profile.seasons.GetCurrent(&supply);
    EXPECT_EQ(supply.available, 25);
    EXPECT_EQ(profile.seasons.GetDay(spring), 5);

    // Four of five steps are done, so the claim does nothing. The second call makes it eight,
    // which completes the mission, and now the claim works. Progress after that must not take a
    // claimed mission back to an earlier state.
    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    profile.seasons.ClaimMission(spring, 3);
    EXPECT_EQ(profile.seasons.GetMission(spring, 3).state, SeasonMissionProgress::State::Uncompleted);
    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    profile.seasons.ClaimMission(spring, 3);
    profile.seasons.AddMissionProgress(spring, 3, 4, 5);
    EXPECT_EQ(profile.seasons.GetMission(spring, 3).state, SeasonMissionProgress::State::Claimed);
    // The tokens bring 20 * 4500 / 420 = 214 points in whole numbers, and the claimed mission 525
    // more, which makes 739.
    EXPECT_EQ(profile.seasons.GetPoints(spring), 20 * 4500 / (15 * 28) + 525);
    for (const int mission : {4, 5}) // the second one opens later
        profile.seasons.AddMissionProgress(spring, mission, 1, 1);
    // On step 5 the missions 0 to 4 are open, so mission 4 counts and mission 5 doesn't. Mission 3
    // is claimed and no longer counts as completed.
    EXPECT_EQ(profile.seasons.CountMissions(spring, SeasonMissionProgress::State::Completed), 1);

    // Rewards are numbered from 0 to 14, so 15 is ignored and just the claim of reward 0 counts.
    profile.seasons.SetRewardClaimed(spring, 15, true); // there are 15
    profile.seasons.SetRewardClaimed(spring, 0, true);
    EXPECT_EQ(profile.seasons.CountRewardsClaimed(spring), 1);
    PassTime(30 * Day);
    EXPECT_FALSE(profile.seasons.GetCurrent());
}

TEST_F(ProfileRulesTest, ACompleteSeasonHasFifteenRewards)
{
    Seasons& seasons = GetProfile()->seasons;
    const DefEvent* spring = &GetDefs<DefEvent>()[0];
    for (int mission = 0; mission < 20; ++mission)
        seasons.SetMission(spring, mission, {.state = SeasonMissionProgress::State::Claimed});
    EXPECT_LT(seasons.CountRewardsReached(spring), 15);
    // All missions together don't reach the last reward. It takes the 420 tokens of the whole
    // season as well, which are worth 420 * 4500 / 420 = 4500 points.
    seasons.SetCurrency(spring, 15 * 28);
    for (int reward = 0; reward < 15; ++reward)
    {
        EXPECT_TRUE(seasons.HasUnclaimedReward(spring)) << reward;
        seasons.SetRewardClaimed(spring, reward, true);
    }
    EXPECT_FALSE(seasons.HasUnclaimedReward(spring));
}

TEST_F(ProfileRulesTest, RewardsThatWereNotClaimedComeAfterTheEvent)
{
    Seasons& seasons = GetProfile()->seasons;
    const DefEvent* spring = &GetDefs<DefEvent>()[0];
    seasons.SetCurrency(spring, 28 * 15);
    seasons.SetRewardClaimed(spring, 0, true);
    const int reached = seasons.CountRewardsReached(spring);
    ASSERT_GT(reached, 2);
    for (int mission = 0; mission < 20; ++mission) // done, but not claimed, either
        seasons.AddMissionProgress(spring, mission, 1, 1);
    EXPECT_TRUE(seasons.TakeForgottenRewards().empty()) << "there is still time";
    PassTime(30 * Day);
    // 15 rewards less the one claimed above are 14. They are handed out once: taking them also
    // marks them, so the next call finds none.
    EXPECT_EQ(seasons.TakeForgottenRewards().size(), 14u);
    EXPECT_TRUE(seasons.TakeForgottenRewards().empty());
}

TEST_F(ProfileRulesTest, TheLoginCalendarWaitsUntilItsRewardIsClaimed)
{
    PlayerProfile& profile = *GetProfile();
    const int days = int(GetMetaTables()->dailyLoginRewards.size());
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    // Noon and eleven hours are 23:00 of the same date. What counts is the date and not the hours
    // since the last visit.
    PassTime(11 * Hour);
    EXPECT_FALSE(profile.calendar.AdvanceDay()) << "it is the same day";
    PassTime(-11 * Hour);
    PassTime(Day);
    // The result says that a new day has begun, not that the calendar has moved. As long as the
    // reward isn't claimed, the day stays at 0.
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    EXPECT_EQ(profile.calendar.GetLogin().day, 0) << "the reward still waits";
    profile.calendar.AddSpecialReward("cap", RewardType::SkinHero);
    // Claiming has to come before the next day for the calendar to move on, so each round goes one
    // day further, up to the last one.
    for (int i = 1; i < days; ++i)
    {
        profile.calendar.ClaimReward();
        PassTime(Day);
        profile.calendar.AdvanceDay();
        ASSERT_EQ(profile.calendar.GetLogin().day, i);
    }
    EXPECT_TRUE(profile.calendar.HasSpecialReward("cap", RewardType::SkinHero));
    // After the last reward the calendar begins again at day 0 and counts a completed month.
    // Special rewards belong to one such month and go with it.
    profile.calendar.ClaimReward();
    PassTime(Day);
    profile.calendar.AdvanceDay();
    EXPECT_EQ(profile.calendar.GetLogin().day, 0);
    EXPECT_EQ(profile.calendar.GetLogin().completedMonths, 1);
    EXPECT_FALSE(profile.calendar.HasSpecialReward("cap", RewardType::SkinHero));
}

TEST_F(ProfileRulesTest, TheFactoryWorksByTheClock)
{
    PlayerProfile& profile = *GetProfile();
    const DefFactoryBuilding* bottler = &GetDefs<DefFactoryBuilding>()[0]; // three, one each two hours
    profile.factory.SetLevel(bottler, 0);
    EXPECT_EQ(profile.factory.GetStock(bottler), 0);
    PassTime(5 * Hour);
    EXPECT_EQ(profile.factory.GetStock(bottler), 2);
    // It takes 3 * 2 = 6 hours to fill the bottler, and 5 have passed.
    EXPECT_EQ(profile.factory.SecondsUntilFull(bottler), Hour);
    PassTime(Day);
    EXPECT_EQ(profile.factory.GetStock(bottler), 3);
    // Collecting empties the building and starts its clock anew. The times further down count from
    // here.
    profile.factory.Collect(bottler);

    profile.sections.SetDiscovered(GameSection::Factory, true);
    profile.factory.events.SetUnlocked("flood", true);
    profile.factory.events.TryStart();
    ASSERT_EQ(profile.factory.events.GetCurrent(), "flood");
    profile.factory.events.Finish();
    profile.factory.events.TryStart();
    EXPECT_EQ(profile.factory.events.GetCurrent(), "") << "the factory needs a rest";

    // Turning the clock back and forth gives nothing and takes nothing.
    PassTime(2 * Hour);
    for (const int64_t turn : {int64_t(0), -2 * Day, 2 * Day})
    {
        // FixClocks has to run after each turn and before anything is read. It moves the stored
        // times along with the clock, so the two hours that have passed stay two hours: one
        // bottle, and 22 hours of rest left.
        PassTime(turn);
        profile.factory.FixClocks();
        EXPECT_EQ(profile.factory.GetStock(bottler), 1) << turn;
        EXPECT_EQ(profile.factory.events.SecondsUntilNext(), Day - 2 * Hour) << turn;
    }
    PassTime(-300 * Day); // it was wrong before
    profile.factory.FixClocks();
    // This hour adds to the two from before. Three hours have passed in all, which leaves 6 - 3
    // until the building is full and 24 - 3 until the next event.
    PassTime(Hour);
    EXPECT_EQ(profile.factory.SecondsUntilFull(bottler), 3 * Hour);
    EXPECT_EQ(profile.factory.events.SecondsUntilNext(), Day - 3 * Hour);

    profile.factory.quests.Ensure();
    // The slots are filled from four quests. A set drops duplicates, so a size of 3 means that no
    // quest was given twice.
    std::set<const DefFactoryQuest*> quests;
    for (int i = 0; i < 3; ++i)
        quests.insert(profile.factory.quests.GetSlot(i).quest.Get());
    EXPECT_EQ(quests.size(), 3u);
}

TEST_F(ProfileRulesTest, RemembersCompletedChallenges)
{
    PlayerProfile& profile = *GetProfile();
    const DefGameMode* third = GetDefs<DefChallengeSet>()[1].challenges[2].Get();
    ASSERT_TRUE(third);
    profile.challenges.Complete(*third);
    // Challenges are numbered through all sets: the third one of the second set has the index 5 +
    // 2 = 7, with five in the set before it.
    EXPECT_TRUE(profile.challenges.IsCompleted(7));
    EXPECT_EQ(profile.challenges.CountCompleted(), 1);
}

TEST_F(ProfileRulesTest, GivesTheCoinsOfAnArcadeGameOnceEachTime)
{
    ArcadeRecords& arcade = GetProfile()->arcade;
    const DefGameMode* game = &GetDefs<DefGameMode>()[0];
    arcade.SetClaimTime(game, Noon);
    EXPECT_FALSE(arcade.IsNew(game, Noon));
    // Comparing just the distance between the two times would make this new again, so the
    // direction counts too.
    EXPECT_FALSE(arcade.IsNew(game, Noon - 4 * Hour)) << "who sets the clock back gets nothing anew";
    EXPECT_TRUE(arcade.IsNew(game, Noon + 4 * Hour));
}

TEST_F(ProfileRulesTest, ARepeatedEventStartsFromTheBeginning)
{
    auto* spring = const_cast<DefEvent*>(&GetDefs<DefEvent>()[0]); // 28 days
    // The event lasts 28 days and comes again after 35, which leaves a gap of a week. Day 30 falls
    // into the gap, and day 35 is the start of the next round.
    spring->repeatDays = 35;
    PlayerProfile& profile = *GetProfile();
    profile.isOnboardingFinished = true;
    profile.sections.SetUnlocked(GameSection::Factory, true);
    profile.seasons.SetCurrency(spring, 7);
    PassTime(30 * Day);
    EXPECT_FALSE(profile.seasons.GetCurrent());
    PassTime(5 * Day);
    EXPECT_EQ(profile.seasons.GetCurrent(), spring);
    // The 7 tokens of the first round don't carry over.
    EXPECT_EQ(profile.seasons.GetCurrency(spring), 0);
    profile.seasons.SetCurrency(spring, 3);
    PassTime(-35 * Day);
    EXPECT_EQ(profile.seasons.GetCurrency(spring), 3) << "who sets the clock back gets nothing anew";
    spring->repeatDays = 0;
}

TEST_F(ProfileRulesTest, ShopAdsReturnAndOffersExpire)
{
    PlayerProfile& profile = *GetProfile();
    profile.shop.Refresh();
    profile.shop.Refresh();
    // The last two calls find no ad left, and the count stays at 0 instead of going below.
    for (int i = 0; i < 5; ++i)
        profile.shop.UseAd("tokens_1"); // three, one each four hours
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 0);
    // Nine hours bring back two ads and leave one hour over. That hour has to be kept, since three
    // more complete the third ad.
    PassTime(9 * Hour);
    profile.shop.Update();
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 2);
    PassTime(3 * Hour);
    profile.shop.Update();
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 3);

    if (!profile.shop.GetItem("flight_crate"))
    {
        // The offer may not be in the shop at first. It depends on the progress in the story, and
        // Refresh has to run before the change shows.
        profile.story.labIndex = 2;
        profile.shop.Refresh();
    }
    ASSERT_TRUE(profile.shop.GetItem("flight_crate"));
    EXPECT_GT(profile.shop.SecondsUntilOfferEnds(), 0);
    PassTime(31 * Hour);
    profile.shop.Update();
    // An offer that has run out stays in the shop's list, marked as finished, and has no time
    // left.
    EXPECT_TRUE(profile.shop.GetItem("flight_crate")->isFinished);
    EXPECT_EQ(profile.shop.SecondsUntilOfferEnds(), 0);
}

TEST_F(ProfileRulesTest, BoughtOffersStayBought)
{
    PlayerProfile& profile = *GetProfile();
    profile.story.labIndex = 2;
    profile.shop.Refresh();
    ASSERT_TRUE(profile.shop.GetItem("flight_crate"));
    profile.shop.UseAd("flight_crate");
    // Update must not open the offer again once it has been used.
    profile.shop.Update();
    EXPECT_TRUE(profile.shop.GetItem("flight_crate")->isFinished);
}

TEST_F(ProfileRulesTest, AWrongClockNeitherLocksNorGivesAnything)
{
    PlayerProfile& profile = *GetProfile();
    profile.shop.Refresh();
    constexpr int64_t Jump = 400 * Day + 5 * Hour;
    PassTime(Jump);
    // Everything is used at the wrong date, so the stored times lie more than a year ahead once
    // the clock is right again. Waiting for those dates would lock the player out for that long.
    profile.calendar.AdvanceDay();
    profile.shop.Update();
    profile.shop.UseAd("tokens_1");
    profile.energy.Refill();
    profile.energy.Spend(profile.energy.Get());
    PassTime(-Jump);
    PassTime(Hour);
    profile.energy.Refill();
    EXPECT_GT(profile.energy.Get(), 0);
    profile.shop.Update();
    // The calendar was advanced at the wrong date, so the right one gives no second login at once.
    // The day after does.
    EXPECT_FALSE(profile.calendar.AdvanceDay());
    PassTime(Day);
    profile.shop.Update();
    EXPECT_TRUE(profile.calendar.AdvanceDay());
    EXPECT_EQ(profile.shop.GetItem("tokens_1")->adsLeft, 3);

    int rewards = 0;
    for (int i = 0; i < 20; ++i)
    {
        // Even rounds go a day forward and odd ones back, so the same two dates take turns. Just
        // the first step reaches a date that is new, and the true it returns is added as 1.
        PassTime(i % 2 ? -Day : Day);
        rewards += profile.calendar.AdvanceDay();
    }
    EXPECT_EQ(rewards, 1);
}

// The player turns the clock forward, takes everything, and turns it back. Only the first time counts, and once more
// where the clock looks as if it had been wrong.
TEST_F(ProfileRulesTest, TurningTheClockForwardAndBackGivesNothing)
{
    const DefFactoryBuilding* bottler = &GetDefs<DefFactoryBuilding>()[0];
    // The second number tells in how many of the 20 rounds something may be gained. The short
    // jumps pay once. The long ones pay once more, as the clock is then taken to have been wrong.
    for (const auto& [jump, most] : {std::pair(Day, 1), {36 * Hour, 1}, {8 * Day, 2}, {300 * Day, 2}})
    {
        PlayerProfile& profile = *GetProfile();
        profile.NewProfile();
        profile.shop.Refresh();
        profile.factory.SetLevel(bottler, 0);
        profile.calendar.AdvanceDay();
        int logins = 0, goods = 0, ads = 0, energy = 0;
        for (int i = 0; i < 20; ++i)
        {
            // Energy and ads are used up before each jump, so that whatever is there afterwards
            // was gained by the jump.
            profile.energy.Set(0);
            while (profile.shop.GetItem("tokens_1")->adsLeft > 0)
                profile.shop.UseAd("tokens_1");
            PassTime(jump);
            // The parts have to catch up with the new time before they are counted. The shortest
            // jump is a day, long enough for each of them to give something.
            profile.factory.FixClocks();
            profile.shop.Update();
            profile.energy.Refill();
            // Each of these adds 0 or 1, so the sums are numbers of rounds and not amounts.
            logins += profile.calendar.AdvanceDay();
            goods += profile.factory.GetStock(bottler) > 0;
            ads += profile.shop.GetItem("tokens_1")->adsLeft > 0;
            energy += profile.energy.Get() > 0;
            profile.factory.Collect(bottler);
            PassTime(-jump);
        }
        for (const int times : {logins, goods, ads, energy})
            EXPECT_EQ(times, most) << jump;
    }
}

TEST_F(ProfileRulesTest, AnyNumberOfWrongDatesCostsAMonthAtMost)
{
    PlayerProfile& profile = *GetProfile();
    int64_t date = 0;
    int logins = 0;
    // The days are counted from the start, and PassTime gets the difference to the day before,
    // which may be negative. The first half jumps about by years; from day 1 on the dates are
    // right.
    for (const int64_t day : {0, 800, 400, 900, 0, 1, 5, 10, 30, 32})
    {
        PassTime(day * Day - date);
        date = day * Day;
        profile.energy.Refill();
        if (day == 1)
            profile.energy.Set(0);
        // Just the last result is kept: by day 32 a login has to count again, whatever dates came
        // before. Energy was emptied on day 1 and has to be back by then, too.
        logins = profile.calendar.AdvanceDay();
    }
    EXPECT_GT(profile.energy.Get(), 0);
    EXPECT_EQ(logins, 1);
}

// A clock that was some hours ahead costs nothing while the player plays.
TEST_F(ProfileRulesTest, TimeInTheGameAlwaysCounts)
{
    PlayerProfile& profile = *GetProfile();
    const EnergyMeta& meta = GetMetaTables()->energy;
    PassTime(5 * Hour);
    profile.energy.Set(0);
    PassTime(-5 * Hour);
    profile.energy.Refill();
    // In contrast to PassTime, each call also reports a second as played. One whole interval of
    // such seconds has to bring energy, even though the clock is still hours behind the time at
    // which energy was emptied.
    for (int i = 0; i < meta.refillMinutes * 60; ++i)
        profile.Update(1, profile.Now() + 1);
    profile.energy.Refill();
    EXPECT_GT(profile.energy.Get(), 0);
}

TEST_F(ProfileRulesTest, PrestigeRestartsTheStoryAndKeepsTheCollections)
{
    PlayerProfile& profile = *GetProfile();
    FillProfile(profile);
    profile.missions.totalCompleted = 12;
    const int stickers = profile.album.Count(GetDefs<DefAlbum>()[0]).unlocked;
    ASSERT_GT(stickers, 0);
    // Prestige is switched on by the record that the fixture adds to the game properties;
    // FillProfile brings the progress.
    ASSERT_TRUE(profile.story.IsPrestigeAvailable());
    profile.jetpacks.RaiseKudos(8400);
    profile.PrestigeReset();
    EXPECT_LT(profile.jetpacks.GetKudos(), 8400) << "better jetpacks have to be earned again";
    // The record is kept apart from the current kudos, so it survives the reset.
    EXPECT_EQ(profile.jetpacks.GetRecord(), 8400);
    EXPECT_EQ(profile.story.GetPrestige(), 1);
    // One jetpack is left, the first one. The coins go down to 0, so the player doesn't get the
    // sum that a new game starts with.
    EXPECT_EQ(profile.jetpacks.GetNumPurchased(), 1);
    EXPECT_EQ(profile.jetpacks.GetSelectedIndex(), 0);
    EXPECT_EQ(profile.wallet.Get(Currency::Coins), 0);
    EXPECT_EQ(profile.experience.GetLevel(), 1);
    EXPECT_EQ(profile.missions.totalCompleted, 12);
    EXPECT_FALSE(profile.missions.slots[0].mission);
    EXPECT_EQ(profile.album.Count(GetDefs<DefAlbum>()[0]).unlocked, stickers);
    EXPECT_EQ(profile.powerups.GetLevel(GetDefs<DefPowerup>().FindById("magnet")), 9);
}
