#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "tests/support/CompiledRecords.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
// Plays run after run with the game's own tables, and spends what each one gives. How far a run goes follows from the
// upgrades; a player of middling skill beats the first laboratory with ten of them.
class Player
{
public:
    explicit Player(const MetaTables& tables) : tables(tables) {}

    void PlayRun()
    {
        ++runs;
        const auto& labs = GetDefs<DefLab>();
        const DefLab* lab = labs.GetStoryLab(beatenLabs);
        const float upgradesNeeded = 10.0f + 24.0f * float(labs.IndexOfStoryLab(lab));
        const float way = std::min(0.3f + 0.7f * float(upgrades) / upgradesNeeded, 1.0f);
        kudos = std::max(kudos, int(way * float(lab->bossKudos)));
        coins += int((60 + 120 * way) * tables.GetLabFactor(lab));
        xp += tables.GetLabExperience(lab) + int(way * float(tables.GetLabBonusExperience(lab)));
        if (way == 1)
        {
            xp += tables.GetLabBossExperience(lab);
            beatenLabs = std::min(beatenLabs + 1, labs.GetStoryLabCount());
        }
        if (runs % 3 == 0)
            ClaimMission(0);
        if (runs % 5 == 0)
            ClaimMission(1);
        for (; level < tables.GetXpLevel(xp); ++level)
            Take(tables.xpLevels[size_t(level)].rewards[0]);
        runsWithoutPurchase = Spend() ? 0 : runsWithoutPurchase + 1;
    }

    bool OwnsEverything() const { return jetpack + 1 == tables.jetpacks.size() && health + attack == 2 * LastLevel; }

    int runs = 0;
    int upgrades = 0;
    int beatenLabs = 0;
    int runsWithoutPurchase = 0;

private:
    static constexpr int LastLevel = 14;

    void ClaimMission(size_t difficulty)
    {
        const DailyMissionTier& tier = tables.dailyMissionTiers[difficulty];
        coins += DailyMissionTier::Get(tier.gold, runs);
        gems += DailyMissionTier::Get(tier.hc, runs);
        xp += DailyMissionTier::Get(tier.xp, runs);
    }

    void Take(const Reward& reward)
    {
        coins += reward.type == RewardType::Gold ? reward.amount : 0;
        gems += reward.type == RewardType::HC ? reward.amount : 0;
        unlockedJetpacks += reward.type == RewardType::Jetpack;
    }

    bool Spend()
    {
        bool hasBought = false;
        while (BuyJetpack() || BuyUpgrade())
            hasBought = true;
        return hasBought;
    }

    bool BuyJetpack()
    {
        if (jetpack + 1 >= unlockedJetpacks || health + attack < LastLevel)
            return false;
        const JetpackMeta& next = tables.jetpacks[jetpack + 1];
        if (gems < next.price || kudos < next.kudosNeeded)
            return false;
        gems -= next.price;
        ++jetpack;
        health = attack = 0;
        return true;
    }

    bool BuyUpgrade()
    {
        int& which = health <= attack ? health : attack;
        const JetpackMeta::Level* costs = tables.jetpacks[jetpack].GetLevel(which);
        const int cost = health <= attack ? costs->healthCost : costs->attackCost;
        if (which == LastLevel || coins < cost)
            return false;
        coins -= cost;
        ++which;
        ++upgrades;
        return true;
    }

    const MetaTables& tables;
    int coins = 0;
    int gems = 0;
    int xp = 0;
    int kudos = 0;
    int level = 0;
    size_t jetpack = 0;
    size_t unlockedJetpacks = 1;
    int health = 0;
    int attack = 0;
};
}

TEST(Economy, CarriesANewPlayerToTheLastJetpackWithoutALongWait)
{
    const CompiledRecords records;
    CreateDefDatabase();
    CreateMetaTables();
    Player player(*GetMetaTables());
    player.PlayRun();
    EXPECT_GE(player.upgrades, 1) << "the first run pays an upgrade";
    while (player.beatenLabs == 0 && player.runs < 100)
        player.PlayRun();
    EXPECT_GE(player.runs, 4) << "the first boss is no gift";
    EXPECT_LE(player.runs, 12) << "nor a wall";
    while (!player.OwnsEverything() && player.runs < 400)
    {
        player.PlayRun();
        ASSERT_LE(player.runsWithoutPurchase, 10) << "in run " << player.runs;
    }
    EXPECT_GE(player.runs, 100);
    EXPECT_LT(player.runs, 400) << "there is a dead end";
    DestroyMetaTables();
    DestroyDefDatabase();
}
