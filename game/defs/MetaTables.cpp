/*
 * Answers what things cost, give and require from tables held in memory, which Load fills from
 * three CSV files. Lookups by record, id or reward scan the rows in order and return a pointer
 * into the table's own vector, so it is valid only while that vector stays unchanged. Lookups by
 * level mostly go through NearestValue, which clamps the index and gives 0 for an empty list. In
 * the card draw, the rarity from PickRarity is what PickPowerup and DrawCardCount take, and both
 * accept None. Random results come from the global generator, so repeated calls with the same
 * arguments can differ.
 */
#include "game/defs/MetaTables.h"

#include "engine/core/Random.h"
#include "game/defs/CsvTable.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MaxUpgradeLevel.h"

#include <cmath>

namespace Tavrel
{
namespace
{
// The column to compare is passed as a member pointer, so one search serves all row types that
// refer to a record. The first match wins, and a null record finds nothing, even if some row's
// reference is empty.
template <typename Row, typename Record>
const Row* FindRow(const std::vector<Row>& rows, DefRef<Record> Row::*member, const Record* wanted)
{
    for (const Row& row : rows)
        if (wanted && row.*member == wanted)
            return &row;
    return nullptr;
}

// For rows that hold the record's id as text. The null test comes first because GetId is called on
// the record.
template <typename Row>
const Row* FindById(const std::vector<Row>& rows, const DefRecord* wanted)
{
    for (const Row& row : rows)
        if (wanted && row.name == wanted->GetId())
            return &row;
    return nullptr;
}
}

void MetaTables::Load(ContentFaults& faults)
{
    // A file that fails adds a fault and leaves its tables as they were; the other files are still
    // read.
    const auto load = [&](const char* path, void (MetaTables::*read)(std::string_view, ContentFaults&))
    {
        if (const auto bytes = LoadData(path); bytes && !bytes->empty() && !HasWrongChecksum(AsText(*bytes)))
            (this->*read)(AsText(*bytes), faults);
        else
            faults.push_back({path, 0, "the file is missing or damaged; nothing in it has a price", true});
    };
    load("csv/meta.csv", &MetaTables::ReadMeta);
    load("csv/ads.csv", &MetaTables::ReadAds);
    load("csv/shop.csv", &MetaTables::ReadShop);
}

const JetpackMeta* MetaTables::FindJetpack(const DefJetpack* jetpack) const
{
    const JetpackMeta* found = FindRow(jetpacks, &JetpackMeta::jetpack, jetpack);
    // The last row stands in only for a real jetpack without a row; null stays null.
    return found || !jetpack || jetpacks.empty() ? found : &jetpacks.back();
}

const PowerupMeta* MetaTables::FindPowerup(const DefPowerup* powerup) const
{
    return FindRow(powerups, &PowerupMeta::powerup, powerup);
}

const WowMomentMeta* MetaTables::FindWowMoment(const DefWowMoment* moment) const
{
    return FindRow(wowMoments, &WowMomentMeta::moment, moment);
}

const BadgeMeta* MetaTables::FindBadge(const DefBadge* badge) const
{
    return FindRow(badges, &BadgeMeta::badge, badge);
}

int MetaTables::GetPowerupUpgradeCost(const PowerupMeta& powerup, int level) const
{
    return NearestValue(powerupCosts[size_t(powerup.costType)], level);
}

int MetaTables::GetDuplicatesNeeded(const PowerupMeta& powerup, int level) const
{
    return NearestValue(gachaRarities[size_t(powerup.rarity)].duplicatesPerLevel, level);
}

int MetaTables::GetBadgeCoinCost(const BadgeMeta& badge, int level) const
{
    return NearestValue(badgeCoinCosts[size_t(badge.coinCostType)], level);
}

std::optional<MaterialCost> MetaTables::GetBadgeMaterialCost(const BadgeMeta& badge, int level, int slot) const
{
    const auto& materials = badgeMaterialCosts[size_t(badge.materialCostType)];
    // The slot counts only materials with an amount above 0 at this level, since left is
    // decremented only for those. With the amounts 0, 5, 0, 2, 0, 1, slot 1 passes over material 1
    // and returns material 3 with amount 2. If fewer materials are needed than the slot asks for,
    // there is no cost.
    int left = std::clamp(slot, 0, 2);
    for (size_t i = 0; i < materials.size(); ++i)
        if (const int amount = materials[i][size_t(std::clamp(level, 0, 8))]; amount > 0 && left-- == 0)
            return MaterialCost{int(i), amount};
    return std::nullopt;
}

int MetaTables::GetStickerPrice(int tier) const { return NearestValue(stickerPrices, tier); }

PowerupRarity MetaTables::PickRarity() const
{
    int total = 0;
    for (const GachaRarityMeta& rarity : gachaRarities)
        total += rarity.weight;
    if (total <= 0)
        return PowerupRarity::None;
    // Weights are subtracted until the number drops below 0. With weights 60, 30, 9 and 1, a draw
    // of 95 goes to 35, 5 and -4, which gives Epic. The draw is less than the total, so the loop
    // ends within the four rarities.
    int left = int(Random::GetGlobal().NextBelow(uint32_t(total)));
    size_t rarity = 0;
    while ((left -= gachaRarities[rarity].weight) >= 0)
        ++rarity;
    return PowerupRarity(rarity);
}

PowerupRarity MetaTables::LowerRarity(PowerupRarity rarity)
{
    const int value = int(rarity);
    // Uncommon has nothing below it, so it gives None, as None itself does.
    return value >= 1 && value <= 3 ? PowerupRarity(value - 1) : PowerupRarity::None;
}

int MetaTables::DrawCardCount(PowerupRarity rarity) const
{
    // None has the value 5, beyond the four rows, and so gives no cards.
    if (size_t(rarity) >= gachaRarities.size())
        return 0;
    const GachaRarityMeta& row = gachaRarities[size_t(rarity)];
    return Random::GetGlobal().NextBetween(row.minCards, row.maxCards);
}

const PowerupMeta* MetaTables::PickPowerup(const PowerupOwner& owner, PowerupRarity rarity) const
{
    if (size_t(rarity) >= gachaRarities.size())
        return nullptr;

    // The last threshold reached sets the stage. With thresholds 0, 5 and 20, 7 researches give
    // stage 1, and so the second entry of maxKinds. If none is reached, the stage stays 0.
    int stage = 0;
    for (size_t i = 0; i < maxDifTypeThresholds.size(); ++i)
        if (owner.researches >= maxDifTypeThresholds[i])
            stage = int(i);
    const int allowedKinds = NearestValue(gachaRarities[size_t(rarity)].maxKinds, stage);

    // Level 0 already counts as owned. Pending cards count too, so that several draws in a row
    // can't exceed the limit of kinds before the cards are given.
    const auto isOwned = [&](const DefPowerup* powerup)
    {
        return owner.getLevel(*powerup) >= 0 ||
               std::find(owner.pending.begin(), owner.pending.end(), powerup) != owner.pending.end();
    };
    int ownedKinds = 0;
    for (const PowerupMeta& row : powerups)
        ownedKinds += row.rarity == rarity && isOwned(row.powerup.Get());

    // Once the limit of kinds is reached, only owned kinds can still be drawn, and those at
    // MaxUpgradeLevel drop out. Each candidate has the same chance, and null means that nothing of
    // this rarity is left to draw.
    std::vector<const PowerupMeta*> candidates;
    for (const PowerupMeta& row : powerups)
        if (row.rarity == rarity && owner.getLevel(*row.powerup) < MaxUpgradeLevel &&
            (isOwned(row.powerup.Get()) || ownedKinds < allowedKinds))
            candidates.push_back(&row);
    return candidates.empty() ? nullptr : candidates[Random::GetGlobal().NextBelow(uint32_t(candidates.size()))];
}

int MetaTables::GetReviveCost(int revives) const { return NearestValue(reviveCosts, revives); }

const LabCurrencyMeta* MetaTables::FindLabCurrency(const DefLab* lab) const
{
    // Labs beyond the last row share that row.
    return NearestOf(currencyPerLab, GetDefs<DefLab>().IndexOf(lab));
}

int MetaTables::GetLabBase(const DefLab* lab) const
{
    const LabCurrencyMeta* row = FindLabCurrency(lab);
    return row ? row->maxXp : 0;
}

float MetaTables::GetLabFactor(const DefLab* lab) const
{
    const LabCurrencyMeta* row = FindLabCurrency(lab);
    return row ? row->coinFactor : 0;
}

int MetaTables::GetLabExperience(const DefLab* lab) const
{
    // Adding 0.5 before the cut rounds to the nearest integer: a share of 0.25 of 150 is 37.5 and
    // gives 38.
    return int(currencyGeneral.run * float(GetLabBase(lab)) + 0.5f);
}

int MetaTables::GetLabBonusExperience(const DefLab* lab) const
{
    return int(currencyGeneral.bonus * float(GetLabBase(lab)) + 0.5f);
}

int MetaTables::GetLabBossExperience(const DefLab* lab) const
{
    return int(currencyGeneral.boss * float(GetLabBase(lab)) + 0.5f);
}

int MetaTables::DrawStickerPause(int points) const
{
    // The rows must be sorted by points, as the search stops at the first one that is too high.
    // With rows at 0, 100 and 300, 150 points use the row at 100.
    const StickerPauseMeta* reached = nullptr;
    for (const StickerPauseMeta& row : stickerPauses)
    {
        if (row.points > points)
            break;
        reached = &row;
    }
    return reached ? Random::GetGlobal().NextBetween(reached->min, reached->max) : 0;
}

const XpLevelMeta* MetaTables::FindXpLevelWithReward(RewardType type, std::string_view id, int which) const
{
    for (const XpLevelMeta& level : xpLevels)
        if (const Reward& reward = level.rewards[size_t(std::clamp(which, 0, 1))];
            reward.type == type && reward.id == id)
            return &level;
    return nullptr;
}

const XpLevelMeta* MetaTables::FindXpLevelWithBadgeSlot(int slot) const
{
    // The amount is a number of slots while slots count from 0, so slot 1 needs a reward with an
    // amount of at least 2.
    for (const XpLevelMeta& level : xpLevels)
        if (const Reward& reward = level.rewards[0]; reward.type == RewardType::BadgeSlot && reward.amount > slot)
            return &level;
    return nullptr;
}

int MetaTables::GetXpLevel(int xp) const
{
    // Counting needs no sorted rows. With levels at 0, 100 and 250, 120 experience gives 2.
    return int(
        std::count_if(xpLevels.begin(), xpLevels.end(), [xp](const XpLevelMeta& level) { return level.xp <= xp; }));
}

bool MetaTables::HasDailyLoginReward(RewardType type, std::string_view id) const
{
    return std::any_of(dailyLoginRewards.begin(), dailyLoginRewards.end(),
                       [&](const Reward& reward) { return reward.type == type && reward.id == id; });
}

const DailyLoginReplacement* MetaTables::FindDailyLoginReplacement(int day) const
{
    // The argument counts days from 0 but the rows count from 1, so day 0 finds the row for day 1.
    for (const DailyLoginReplacement& replacement : dailyLoginReplacements)
        if (replacement.day == day + 1)
            return &replacement;
    return nullptr;
}

int MetaTables::GetEventLevel(int points) const
{
    // The tier ends are 0 until a table sets them; without this return, 0 points would then pass
    // every tier and give the last one.
    if (points <= 0)
        return 0;
    // A tier's end is exclusive: with ends at 100 and 250, 99 points are level 0 and 100 points
    // are level 1. Points past the last end stay in the last tier.
    for (size_t level = 0; level < SeasonTiers; ++level)
        if (points < seasonTierEnd[level])
            return int(level);
    return SeasonTiers - 1;
}

const FactoryBuildingMeta* MetaTables::FindFactoryBuilding(const DefFactoryBuilding* building) const
{
    return FindById(factoryBuildings, building);
}

const FactoryQuestMeta* MetaTables::FindFactoryQuest(const DefFactoryQuest* quest) const
{
    return FindById(factoryQuests, quest);
}

int MetaTables::GetInterstitialValue(InterstitialPlacement placement) const
{
    for (const InterstitialMeta& row : interstitials)
        if (row.placement == placement)
            return row.value;
    return 0;
}

const ShopItemMeta* MetaTables::FindShopItem(std::string_view id) const
{
    for (const auto& category : shop)
        for (const ShopItemMeta& item : category)
            if (item.id == id)
                return &item;
    return nullptr;
}

const ShopItemMeta* MetaTables::FindStoreItem(std::string_view productId) const
{
    // The currency is compared too, so an item with this product id that isn't sold for real money
    // is passed over.
    for (const auto& category : shop)
        for (const ShopItemMeta& item : category)
            if (item.currency == ShopCurrency::RealMoney && item.productId == productId)
                return &item;
    return nullptr;
}

const ShopItemMeta* MetaTables::FindOfferWithContent(std::string_view id) const
{
    for (const ShopItemMeta& offer : GetShopCategory(ShopCategory::Offer))
        if (std::any_of(offer.contents.begin(), offer.contents.end(),
                        [id](const OfferContent& content) { return content.id == id; }))
            return &offer;
    return nullptr;
}

int PendingBagMeta::GetAdReward(int collected, bool roundsDown) const
{
    // Below one full capacity, only the base is given, without a random part.
    if (collected < capacity)
        return baseAd;
    // Only full bags count here: with a capacity of 100, 250 collected become 200, and a drawn
    // factor of 0.5 then adds 100 to the base. The test for a positive capacity prevents a
    // division by zero.
    if (roundsDown && capacity > 0)
        collected -= collected % capacity;
    return baseAd + int(std::lround(Random::GetGlobal().NextBetween(minExtraAd, maxExtraAd) * float(collected)));
}
}
