#include "engine/core/Random.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <map>

using namespace Tavrel;

namespace
{
// Plays run after run with the game's own tables, and spends the earnings. The upgrades determine how far a run goes;
// an average player beats the first laboratory with ten of them.
class Player
{
public:
    explicit Player(const MetaTables& tables) : tables(tables) {}
    virtual ~Player() = default;

    void PlayRun()
    {
        ++runs;
        const auto& labs = GetDefs<DefLab>();
        const DefLab* lab = labs.GetStoryLab(beatenLabs);
        const float upgradesNeeded = 10.0f + 24.0f * float(labs.IndexOfStoryLab(lab));
        const float way = std::min(0.3f + 0.7f * float(upgrades) / upgradesNeeded, 1.0f);
        kudos = std::max(kudos, int(way * float(lab->bossKudos)));
        coins += int(way * CoinsOfWay[size_t(labs.IndexOfStoryLab(lab))]);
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

protected:
    static constexpr float CoinsOfWay[] = {450, 1000, 1200, 1450}; // what the player of the run tests collects
    static constexpr int LastLevel = 14;

    virtual void ClaimMission(size_t difficulty)
    {
        const DailyMissionTier& tier = tables.dailyMissionTiers[difficulty];
        coins += DailyMissionTier::Get(tier.gold, runs);
        gems += DailyMissionTier::Get(tier.hc, runs);
        xp += DailyMissionTier::Get(tier.xp, runs);
    }

    virtual void Take(const Reward& reward)
    {
        coins += reward.type == RewardType::Gold ? reward.amount : 0;
        gems += reward.type == RewardType::HC ? reward.amount : 0;
        unlockedJetpacks += reward.type == RewardType::Jetpack;
    }

    virtual bool BuyOther() { return false; }

    bool Spend()
    {
        bool hasBought = false;
        while (BuyJetpack() || BuyUpgrade() || BuyOther())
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
        spentCoins += cost;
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
    int spentCoins = 0;
};

// Plays twenty minutes a day, uses everything in the game besides the story, and always buys the cheapest upgrade.
class Regular final : public Player
{
public:
    explicit Regular(const MetaTables& tables) : Player(tables)
    {
        for (const BadgeMeta& row : tables.badges)
            upgrades.push_back(
                {MaxUpgradeLevel, 0, [&, this](int level, bool isPaid) { return OfferBadge(row, level, isPaid); }});
        for (const WowMomentMeta& row : tables.wowMoments)
            upgrades.push_back(
                {MaxUpgradeLevel, -1, [&, this](int level, bool isPaid) { return OfferRide(row, level, isPaid); }});
        for (const PowerupMeta& row : tables.powerups)
            upgrades.push_back(
                {MaxUpgradeLevel, -1, [&, this](int level, bool isPaid) { return OfferPowerup(row, level, isPaid); }});
        for (const FactoryBuildingMeta& row : tables.factoryBuildings)
            upgrades.push_back(
                {int(row.levels.size()) - 1, -1, [&, this](int level, bool) { return OfferBuilding(row, level); }});
    }

    void PlayDay()
    {
        constexpr int RunsPerDay = 5; // three minutes each; the arcade and the menus take the rest
        const int before = spentCoins;
        Take(tables.dailyLoginRewards[size_t(days) % tables.dailyLoginRewards.size()]);
        for (int i = 0; i < RunsPerDay; ++i)
            PlayRun();
        CollectFromFactory();
        FlyInArcade();
        Research();
        Spend();
        ++days;
        daysWithoutPurchase = spentCoins > before ? 0 : daysWithoutPurchase + 1;
    }

    // The player's share of everything that can be owned
    float GetOwnedPart() const
    {
        const int levelsOfJetpacks = 2 * LastLevel + 1;
        int owned = int(jetpack) * levelsOfJetpacks + health + attack;
        int all = int(tables.jetpacks.size()) * levelsOfJetpacks;
        for (const Upgrade& upgrade : upgrades)
        {
            owned += upgrade.level + 1;
            all += upgrade.lastLevel + 1;
        }
        return float(owned) / float(all);
    }

    int days = 0;
    int daysWithoutPurchase = 0;

private:
    static constexpr int Never = 1 << 30;

    struct Upgrade
    {
        int lastLevel;
        int level;
        std::function<int(int level, bool isPaid)> offer; // its price, if the player has everything else that it needs
    };

    int OfferBadge(const BadgeMeta& row, int level, bool isPaid)
    {
        for (int slot = 0; slot < 3; ++slot)
            if (const auto cost = tables.GetBadgeMaterialCost(row, level, slot))
            {
                int& owned = materials[size_t(cost->material)];
                if (owned < cost->amount)
                    return Never;
                owned -= isPaid ? cost->amount : 0;
            }
        return this->level < LevelOfBadges ? Never : tables.GetBadgeCoinCost(row, level);
    }

    int OfferRide(const WowMomentMeta& row, int level, bool isPaid)
    {
        if (level < 0 || blueprints < row.GetXpNeeded(level))
            return Never;
        blueprints -= isPaid ? row.GetXpNeeded(level) : 0;
        return row.GetCost(level);
    }

    int OfferPowerup(const PowerupMeta& row, int level, bool isPaid)
    {
        int& owned = cards[row.powerup.Get()];
        const int needed = tables.GetDuplicatesNeeded(row, level);
        if (level < 0 || owned < needed)
            return Never;
        owned -= isPaid ? needed : 0;
        return tables.GetPowerupUpgradeCost(row, level);
    }

    int OfferBuilding(const FactoryBuildingMeta& row, int level) const
    {
        const FactoryBuildingMeta::Level& next = *row.GetLevel(level + 1);
        return level < 0 || next.isPaidWithHC || this->level < next.xpLevel ? Never : next.price;
    }

    bool BuyOther() override
    {
        Upgrade* cheapest = nullptr;
        int price = Never;
        for (Upgrade& upgrade : upgrades)
        {
            const int offered = upgrade.level < upgrade.lastLevel ? upgrade.offer(upgrade.level, false) : Never;
            cheapest = offered < price ? &upgrade : cheapest;
            price = std::min(price, offered);
        }
        if (!cheapest || coins < price)
            return false;
        cheapest->offer(cheapest->level++, true);
        coins -= price;
        spentCoins += price;
        return true;
    }

    void Take(const Reward& reward) override
    {
        Player::Take(reward);
        tokens += reward.type == RewardType::GachaToken ? reward.amount : 0;
        blueprints += reward.type == RewardType::Blueprint ? reward.amount : 0;
        if (reward.type == RewardType::Wow)
            Unlock(tables.badges.size(), tables.wowMoments,
                   [&](const auto& row) { return row.moment->GetId() == reward.id; });
        if (reward.type == RewardType::Building)
            Unlock(upgrades.size() - tables.factoryBuildings.size(), tables.factoryBuildings,
                   [&](const auto& row) { return row.name == reward.id; });
    }

    template <typename Rows, typename Matches>
    void Unlock(size_t firstUpgrade, const Rows& rows, Matches matches)
    {
        const auto found = std::find_if(rows.begin(), rows.end(), matches);
        ASSERT_TRUE(found != rows.end());
        upgrades[firstUpgrade + size_t(found - rows.begin())].level = 0;
    }

    void ClaimMission(size_t difficulty) override
    {
        Player::ClaimMission(difficulty);
        const DailyMissionTier& tier = tables.dailyMissionTiers[difficulty];
        tokens += DailyMissionTier::Get(tier.gachaTokens, runs);
        blueprints += DailyMissionTier::Get(tier.blueprints, runs);
    }

    void CollectFromFactory()
    {
        for (size_t i = 0; i < tables.factoryBuildings.size(); ++i)
        {
            const FactoryBuildingMeta& row = tables.factoryBuildings[i];
            const int level = upgrades[upgrades.size() - tables.factoryBuildings.size() + i].level;
            if (level >= 0)
                Take({row.rewardType, {}, row.GetLevel(level)->capacity});
        }
    }

    void FlyInArcade() // two games with half the points each
    {
        for (size_t i = 0; i < materials.size() && level >= LevelOfBadges; ++i)
            materials[i] += tables.arcadeRewardSets[size_t(days) % tables.arcadeRewardSets.size()].values[i];
    }

    void Research()
    {
        const auto getLevel = [this](const DefPowerup& powerup) { return GetUpgrade(powerup).level; };
        const MetaTables::PowerupOwner owner{getLevel, researches, {}};
        for (; tokens >= tables.research.tokenCost; tokens -= tables.research.tokenCost, ++researches)
            for (int i = 0; i < tables.research.draws; ++i)
                if (const PowerupMeta* drawn = tables.PickPowerup(owner, tables.PickRarity()))
                {
                    Upgrade& upgrade = GetUpgrade(*drawn->powerup);
                    upgrade.level = std::max(upgrade.level, 0);
                    cards[drawn->powerup.Get()] += tables.DrawCardCount(drawn->rarity);
                }
    }

    Upgrade& GetUpgrade(const DefPowerup& powerup)
    {
        const auto row = std::find_if(tables.powerups.begin(), tables.powerups.end(),
                                      [&powerup](const PowerupMeta& each) { return each.powerup.Get() == &powerup; });
        return upgrades[tables.badges.size() + tables.wowMoments.size() + size_t(row - tables.powerups.begin())];
    }

    static constexpr int LevelOfBadges = 7;

    std::vector<Upgrade> upgrades;
    std::map<const DefPowerup*, int> cards;
    std::array<int, 6> materials{};
    int tokens = 0;
    int blueprints = 0;
    int researches = 0;
};
}

TEST(Economy, LeadsToTheLastJetpackWithoutALongWait)
{
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    Player player(*GetMetaTables());
    player.PlayRun();
    EXPECT_GE(player.upgrades, 1) << "the first run pays an upgrade";
    while (player.beatenLabs == 0 && player.runs < 100)
        player.PlayRun();
    EXPECT_GE(player.runs, 4) << "the first boss isn't a gift";
    EXPECT_LE(player.runs, 12) << "nor a wall";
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
    Random::GetGlobal().Seed(1);
    Regular player(*GetMetaTables());
    while (player.days < 60)
    {
        player.PlayDay();
        ASSERT_LE(player.daysWithoutPurchase, 2) << "on day " << player.days;
    }
    EXPECT_GE(player.GetOwnedPart(), 0.65f) << "there is too little to get";
    EXPECT_LE(player.GetOwnedPart(), 0.8f) << "too little is left to wish for";
}
