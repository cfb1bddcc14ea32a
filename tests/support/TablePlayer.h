#pragma once

#include "game/defs/MetaTables.h"

#include <map>

// Plays run after run with the game's own tables, without flying, and spends the earnings. The upgrades determine how
// far a run goes; an average player beats the first laboratory with ten of them.
class TablePlayer
{
public:
    explicit TablePlayer(const Tavrel::MetaTables& tables) : tables(tables) {}
    virtual ~TablePlayer() = default;

    void PlayRun();
    bool OwnsEverything() const; // all jetpacks with all upgrades

    int runs = 0;
    int upgrades = 0;
    int beatenLabs = 0;
    int runsWithoutPurchase = 0;

protected:
    static constexpr int LastLevel = 14;

    virtual void ClaimMission(size_t difficulty);
    virtual void Take(const Tavrel::Reward& reward);
    virtual bool BuyOther() { return false; }

    bool Spend(); // false if there was nothing to buy

    const Tavrel::MetaTables& tables;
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

private:
    bool BuyJetpack();
    bool BuyUpgrade();
};

// Plays twenty minutes a day, uses everything in the game besides the story, and always buys the cheapest upgrade.
class DailyPlayer final : public TablePlayer
{
public:
    explicit DailyPlayer(const Tavrel::MetaTables& tables);

    void PlayDay();
    float GetOwnedPart() const; // of everything that can be owned

    int days = 0;
    int daysWithoutPurchase = 0;

private:
    struct Upgrade
    {
        int lastLevel;
        int level;
        std::function<int(int level, bool isPaid)> offer; // its price, if the player has everything else that it needs
    };

    int OfferBadge(const Tavrel::BadgeMeta& row, int level, bool isPaid);
    int OfferRide(const Tavrel::WowMomentMeta& row, int level, bool isPaid);
    int OfferPowerup(const Tavrel::PowerupMeta& row, int level, bool isPaid);
    int OfferBuilding(const Tavrel::FactoryBuildingMeta& row, int level) const;
    bool BuyOther() override;
    void Take(const Tavrel::Reward& reward) override;
    void ClaimMission(size_t difficulty) override;
    void CollectFromFactory();
    void FlyInArcade();
    void Research();
    Upgrade& GetUpgrade(const Tavrel::DefPowerup& powerup);

    std::vector<Upgrade> others; // badges, rides, power-ups and buildings, in the order of the tables
    std::map<const Tavrel::DefPowerup*, int> cards;
    std::array<int, 6> materials{};
    int tokens = 0;
    int blueprints = 0;
    int researches = 0;
};
