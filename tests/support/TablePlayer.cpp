/*
 * Simulates the economy of a player: upgrades decide how far a run goes, the distance decides what
 * it earns, and the earnings buy more upgrades. PlayRun pays out first and then lets Spend buy
 * until no purchase succeeds. DailyPlayer puts five runs into a day with a login reward, factory,
 * arcade and research, and overrides the virtual methods to collect more kinds of rewards and to
 * buy from its list of others. That list follows the order of the tables, so entries are found by
 * offset.
 */
#include "tests/support/TablePlayer.h"

#include "game/defs/DefBadge.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/MaxUpgradeLevel.h"

#include <stdexcept>

using namespace Tavrel;

namespace
{
// Indexed by the position of the story laboratory, so a fifth one would need another entry.
constexpr float CoinsOfWay[] = {620, 1250, 1500, 1750}; // what simulated players collect in each laboratory
// Marks an offer that can't be accepted. BuyOther only considers lower prices, so real prices must
// stay below 2^30.
constexpr int Never = 1 << 30;
constexpr int LevelOfBadges = 7;
}

// Missions are claimed before the level is checked, so that their experience can raise it in the
// same run, and spending comes last to use all rewards.
void TablePlayer::PlayRun()
{
    ++runs;
    const auto& labs = GetDefs<DefLab>();
    const DefLab* lab = labs.GetStoryLab(beatenLabs);
    // The first laboratory needs 10 upgrades, the second 34. Without upgrades, a run covers 0.3 of
    // the way and earns int(0.3 * 620) = 186 coins in the first one.
    const float upgradesNeeded = 10.0f + 24.0f * float(labs.IndexOfStoryLab(lab));
    const float way = std::min(0.3f + 0.7f * float(upgrades) / upgradesNeeded, 1.0f);
    kudos = std::max(kudos, int(way * float(lab->bossKudos)));
    coins += int(way * CoinsOfWay[size_t(labs.IndexOfStoryLab(lab))]);
    xp += tables.GetLabExperience(lab) + int(way * float(tables.GetLabBonusExperience(lab)));
    // The exact comparison works because std::min returns 1.0f itself once the way is long enough.
    if (way == 1)
    {
        xp += tables.GetLabBossExperience(lab);
        beatenLabs = std::min(beatenLabs + 1, labs.GetStoryLabCount());
    }
    if (runs % 3 == 0)
        ClaimMission(0);
    if (runs % 5 == 0)
        ClaimMission(1);
    // One run can raise several levels, and each of them gives its first reward.
    for (; level < tables.GetXpLevel(xp); ++level)
        Take(tables.xpLevels[size_t(level)].rewards[0]);
    runsWithoutPurchase = Spend() ? 0 : runsWithoutPurchase + 1;
}

// Buying a jetpack resets both counters, so they describe the current jetpack only: 2 * 14 = 28
// upgrades complete it.
bool TablePlayer::OwnsEverything() const
{
    return jetpack + 1 == tables.jetpacks.size() && health + attack == 2 * LastLevel;
}

void TablePlayer::ClaimMission(size_t difficulty)
{
    const DailyMissionTier& tier = tables.dailyMissionTiers[difficulty];
    coins += DailyMissionTier::Get(tier.gold, runs);
    gems += DailyMissionTier::Get(tier.hc, runs);
    xp += DailyMissionTier::Get(tier.xp, runs);
}

void TablePlayer::Take(const Reward& reward)
{
    coins += reward.type == RewardType::Gold ? reward.amount : 0;
    gems += reward.type == RewardType::HC ? reward.amount : 0;
    unlockedJetpacks += reward.type == RewardType::Jetpack;
}

// Jetpacks come first, then their upgrades; other things get only the coins for which neither can
// be bought. Each purchase starts the sequence again, as it may make another one possible.
bool TablePlayer::Spend()
{
    bool hasBought = false;
    while (BuyJetpack() || BuyUpgrade() || BuyOther())
        hasBought = true;
    return hasBought;
}

// The next jetpack must be unlocked by a reward, and the current one needs 14 of its 28 upgrades.
// Gems are spent, while kudos are just a threshold. The total in upgrades stays, so a new jetpack
// doesn't shorten the runs.
bool TablePlayer::BuyJetpack()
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

// Raises the lower of the two levels, and health if they are equal, so they never differ by more
// than one. If the lower one is at LastLevel, both are.
bool TablePlayer::BuyUpgrade()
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

// Each offer keeps a reference to its table row and the address of this player. The tables must
// therefore outlive the player, and a copied player would still charge the original.
DailyPlayer::DailyPlayer(const MetaTables& tables) : TablePlayer(tables)
{
    for (const BadgeMeta& row : tables.badges)
        others.push_back(
            {MaxUpgradeLevel, 0, [&, this](int level, bool isPaid) { return OfferBadge(row, level, isPaid); }});
    // Level -1 means locked: rides, power-ups and buildings have to be unlocked before they can be
    // bought, unlike badges, which start at 0.
    for (const WowMomentMeta& row : tables.wowMoments)
        others.push_back(
            {MaxUpgradeLevel, -1, [&, this](int level, bool isPaid) { return OfferRide(row, level, isPaid); }});
    for (const PowerupMeta& row : tables.powerups)
        others.push_back(
            {MaxUpgradeLevel, -1, [&, this](int level, bool isPaid) { return OfferPowerup(row, level, isPaid); }});
    for (const FactoryBuildingMeta& row : tables.factoryBuildings)
        others.push_back(
            {int(row.levels.size()) - 1, -1, [&, this](int level, bool) { return OfferBuilding(row, level); }});
}

void DailyPlayer::PlayDay()
{
    constexpr int RunsPerDay = 5; // three minutes each; the arcade and the menus take the rest
    // Taken before the runs, because they spend coins too. Gems paid for a jetpack aren't part of
    // it.
    const int before = spentCoins;
    Take(tables.dailyLoginRewards[size_t(days) % tables.dailyLoginRewards.size()]);
    for (int i = 0; i < RunsPerDay; ++i)
        PlayRun();
    CollectFromFactory();
    FlyInArcade();
    // Comes before the last Spend, so that cards drawn today can pay for upgrades today.
    Research();
    Spend();
    ++days;
    daysWithoutPurchase = spentCoins > before ? 0 : daysWithoutPurchase + 1;
}

// A jetpack counts as 29 steps: itself and 28 upgrades. With jetpack 2, health 5 and attack 4,
// that makes 2 * 29 + 9 = 67 owned steps. A locked entry has level -1 and adds 0.
float DailyPlayer::GetOwnedPart() const
{
    const int levelsOfJetpacks = 2 * LastLevel + 1;
    int owned = int(jetpack) * levelsOfJetpacks + health + attack;
    int all = int(tables.jetpacks.size()) * levelsOfJetpacks;
    for (const Upgrade& upgrade : others)
    {
        owned += upgrade.level + 1;
        all += upgrade.lastLevel + 1;
    }
    return float(owned) / float(all);
}

// Like the other offers, this is first asked with isPaid false, which changes nothing, and then
// with true, which takes the materials. Coins are left to BuyOther. Note that level is the
// player's, not the badge's.
int DailyPlayer::OfferBadge(const BadgeMeta& row, int badgeLevel, bool isPaid)
{
    for (int slot = 0; slot < 3; ++slot)
        if (const auto cost = tables.GetBadgeMaterialCost(row, badgeLevel, slot))
        {
            int& owned = materials[size_t(cost->material)];
            if (owned < cost->amount)
                return Never;
            owned -= isPaid ? cost->amount : 0;
        }
    return level < LevelOfBadges ? Never : tables.GetBadgeCoinCost(row, badgeLevel);
}

// All rides share the same blueprints, so paying for one can put another out of reach.
int DailyPlayer::OfferRide(const WowMomentMeta& row, int rideLevel, bool isPaid)
{
    if (rideLevel < 0 || blueprints < row.GetXpNeeded(rideLevel))
        return Never;
    blueprints -= isPaid ? row.GetXpNeeded(rideLevel) : 0;
    return row.GetCost(rideLevel);
}

// Cards belong to a single power-up. A first lookup creates its entry with 0 cards.
int DailyPlayer::OfferPowerup(const PowerupMeta& row, int powerupLevel, bool isPaid)
{
    int& owned = cards[row.powerup.Get()];
    const int needed = tables.GetDuplicatesNeeded(row, powerupLevel);
    if (powerupLevel < 0 || owned < needed)
        return Never;
    owned -= isPaid ? needed : 0;
    return tables.GetPowerupUpgradeCost(row, powerupLevel);
}

// Levels are bought in order, so one that costs gems also blocks those after it. Reading the next
// level relies on BuyOther, which doesn't ask once lastLevel is reached.
int DailyPlayer::OfferBuilding(const FactoryBuildingMeta& row, int buildingLevel) const
{
    const FactoryBuildingMeta::Level& next = *row.GetLevel(buildingLevel + 1);
    return buildingLevel < 0 || next.isPaidWithHC || level < next.xpLevel ? Never : next.price;
}

// If the cheapest offer is too expensive, nothing is bought and the coins are saved. Of equal
// prices, the first in the list wins.
bool DailyPlayer::BuyOther()
{
    Upgrade* cheapest = nullptr;
    int price = Never;
    for (Upgrade& upgrade : others)
    {
        const int offered = upgrade.level < upgrade.lastLevel ? upgrade.offer(upgrade.level, false) : Never;
        cheapest = offered < price ? &upgrade : cheapest;
        price = std::min(price, offered);
    }
    if (!cheapest || coins < price)
        return false;
    // The offer gets the level from before the increment, the same one for which the price was
    // quoted.
    cheapest->offer(cheapest->level++, true);
    coins -= price;
    spentCoins += price;
    return true;
}

// Unlocking sets the level of the matching entry from -1 to 0. Rides start right after the badges,
// and buildings are the last entries, hence the two offsets.
void DailyPlayer::Take(const Reward& reward)
{
    TablePlayer::Take(reward);
    tokens += reward.type == RewardType::GachaToken ? reward.amount : 0;
    blueprints += reward.type == RewardType::Blueprint ? reward.amount : 0;
    const auto unlock = [this](size_t firstUpgrade, const auto& rows, auto matches)
    {
        const auto found = std::find_if(rows.begin(), rows.end(), matches);
        if (found == rows.end())
            throw std::runtime_error("A level's reward has no row of its own.");
        others[firstUpgrade + size_t(found - rows.begin())].level = 0;
    };
    if (reward.type == RewardType::Wow)
        unlock(tables.badges.size(), tables.wowMoments,
               [&](const WowMomentMeta& row) { return row.moment->GetId() == reward.id; });
    if (reward.type == RewardType::Building)
        unlock(others.size() - tables.factoryBuildings.size(), tables.factoryBuildings,
               [&](const FactoryBuildingMeta& row) { return row.name == reward.id; });
}

void DailyPlayer::ClaimMission(size_t difficulty)
{
    TablePlayer::ClaimMission(difficulty);
    const DailyMissionTier& tier = tables.dailyMissionTiers[difficulty];
    tokens += DailyMissionTier::Get(tier.gachaTokens, runs);
    blueprints += DailyMissionTier::Get(tier.blueprints, runs);
}

// Every unlocked building gives its full capacity once a day, however the day went.
void DailyPlayer::CollectFromFactory()
{
    for (size_t i = 0; i < tables.factoryBuildings.size(); ++i)
    {
        const FactoryBuildingMeta& row = tables.factoryBuildings[i];
        if (const int built = others[others.size() - tables.factoryBuildings.size() + i].level; built >= 0)
            Take({row.rewardType, {}, row.GetLevel(built)->capacity});
    }
}

// Materials are only of use for badges, so both start at the same player level. The reward sets
// take turns by day.
void DailyPlayer::FlyInArcade() // two games with half the points each
{
    for (size_t i = 0; i < materials.size() && level >= LevelOfBadges; ++i)
        materials[i] += tables.arcadeRewardSets[size_t(days) % tables.arcadeRewardSets.size()].values[i];
}

// Spends all tokens that make up a full price and keeps the rest. A draw can come up empty;
// otherwise its first card also unlocks the power-up, and std::max protects a level already
// reached.
void DailyPlayer::Research()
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

// The power-up must have a row in the table, since the result of the search isn't checked. Rows
// are matched by address.
DailyPlayer::Upgrade& DailyPlayer::GetUpgrade(const DefPowerup& powerup)
{
    const auto row = std::find_if(tables.powerups.begin(), tables.powerups.end(),
                                  [&powerup](const PowerupMeta& each) { return each.powerup.Get() == &powerup; });
    return others[tables.badges.size() + tables.wowMoments.size() + size_t(row - tables.powerups.begin())];
}
