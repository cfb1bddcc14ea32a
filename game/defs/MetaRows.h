#pragma once

#include "game/defs/DefRef.h"
#include "game/defs/Reward.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

namespace Tavrel
{
class DefBadge;
class DefGameMode;
class DefJetpack;
class DefPowerup;
class DefWowMoment;

// The rows of the balancing tables; see MetaTables.

// The entry at the index, clamped; null when there are none.
template <typename T>
const T* NearestOf(const std::vector<T>& entries, int index)
{
    return entries.empty() ? nullptr : &entries[size_t(std::clamp(index, 0, int(entries.size()) - 1))];
}
inline int NearestValue(const std::vector<int>& values, int index)
{
    const int* value = NearestOf(values, index);
    return value ? *value : 0;
}

enum class PowerupRarity
{
    Uncommon,
    Rare,
    Epic,
    Legendary,
    None = 5
};
template <>
inline constexpr auto NamesOf<PowerupRarity> = MakeNames("Uncommon", "Rare", "Epic", "Legendary").OrElse(5);

enum class PowerupCostType
{
    Uncommon,
    Rare,
    Epic,
    Legendary
};
template <>
inline constexpr auto
    NamesOf<PowerupCostType> = MakeNames("Cost_Uncommon", "Cost_Rare", "Cost_Epic", "Cost_Legendary").OrElse(5);

enum class BadgeCoinCostType
{
    Uncommon,
    Rare,
    Epic
};
template <>
inline constexpr auto NamesOf<BadgeCoinCostType> = MakeNames("Cost_Uncommon", "Cost_Rare", "Cost_Epic").OrElse(4);

enum class BadgeMaterialCostType
{
    Evolution1,
    Evolution2,
    Evolution3,
    Evolution4,
    Evolution5,
    Evolution6
};
template <>
inline constexpr auto
    NamesOf<BadgeMaterialCostType> = MakeNames("Evo_1", "Evo_2", "Evo_3", "Evo_4", "Evo_5", "Evo_6").OrElse(7);

struct JetpackMeta
{
    struct Level // in coins
    {
        int healthCost = 0;
        int attackCost = 0;
    };
    const Level* GetLevel(int level) const { return NearestOf(levels, level); }

    DefRef<DefJetpack> jetpack;
    int price = 0; // in gems
    int kudosNeeded = 0;
    std::vector<Level> levels;
};

struct EnergyMeta
{
    int max = 0;
    int refillMinutes = 0;
    int unitsPerRefill = 0;
    int runCost = 0;
};

struct ResearchMeta
{
    int tokenCost = 0;
    int draws = 0;
    int minCoins = 0; // given with each draw
    int maxCoins = 0;
};

struct GachaRarityMeta
{
    int weight = 0;
    int pityLimit = 0; // after this many draws without it, it is certain
    int minCards = 0;
    int maxCards = 0;
    int coinsPerCard = 0;      // given instead of cards
    std::vector<int> maxKinds; // how many kinds a player may own, by maxDifTypeThresholds
    std::vector<int> duplicatesPerLevel;
};

struct PowerupMeta
{
    DefRef<DefPowerup> powerup;
    PowerupRarity rarity = PowerupRarity::None;
    PowerupCostType costType = PowerupCostType::Uncommon;
};

struct WowMomentMeta
{
    struct Level
    {
        int xpNeeded = 0;
        int cost = 0; // in coins
    };
    int GetXpNeeded(int level) const { return level < 0 || levels.empty() ? 0 : NearestOf(levels, level)->xpNeeded; }
    int GetCost(int level) const { return level < 0 || levels.empty() ? 0 : NearestOf(levels, level)->cost; }

    DefRef<DefWowMoment> moment;
    std::vector<Level> levels;
};

struct BadgeMeta
{
    DefRef<DefBadge> badge;
    BadgeMaterialCostType materialCostType = BadgeMaterialCostType::Evolution1;
    BadgeCoinCostType coinCostType = BadgeCoinCostType::Uncommon;
};

struct MaterialCost
{
    int material = 0;
    int amount = 0;
};

// The reward of missions. The amounts alternate with each claimed one.
struct DailyMissionTier
{
    static int Get(const std::vector<int>& amounts, int claims)
    {
        return amounts.empty() ? 0 : NearestValue(amounts, claims % int(amounts.size()));
    }

    std::vector<int> xp;
    std::vector<int> gold;
    std::vector<int> hc;
    std::vector<int> energy;
    std::vector<int> gachaTokens;
    std::vector<int> blueprints;
};

// A replacement for a reward that the player already has.
struct DailyLoginReplacement
{
    int day = 0; // counted from 1
    RewardType type = RewardType::None;
    int amount = 0;
};

struct CurrencyGeneralMeta // as shares of the lab's experience
{
    float run = 0;
    float bonus = 0;
    float boss = 0;
    int coinsPerRun = 0; // no coins drop beyond this
};

struct LabCurrencyMeta
{
    int maxXp = 0;
    float coinFactor = 0;
};

struct XpLevelMeta
{
    const Reward& GetReward(int prestige) const { return rewards[prestige > 0 && rewards[1].amount > 0]; }

    int xp = 0; // total experience
    int level = 0;
    std::array<Reward, 2> rewards; // the second one is for players with prestige
};

struct EndlessCurrencyMeta
{
    float baseShare = 0;
    float waveShare = 0;
    float statShare = 0;
    int waves = 0; // waves between two rewards
    int statCap = 0;
    float factor = 0;
    float stickiesFactor = 0; // for the points that decide how often stickers come
};

struct StickerPauseMeta
{
    int points = 0; // the player's, from which on it counts
    int min = 0;    // seconds
    int max = 0;
};

struct BossRushMeta
{
    float xpMultiplier = 1;
    int gold = 1;
    int materialsHigh = 1;
    int materialsMedium = 1;
    int materialsLow = 1;
};

struct ChallengeModeMeta
{
    int gold = 0;
    float goldFactor = 0;
    float xpFactor = 0;
};

struct ArcadeRewardSetMeta
{
    int GetValue(int slot) const { return values[size_t(std::clamp(slot, 0, 5))]; }
    int GetTotal() const;
    int GetOrderedSlot(int index) const { return orderedSlots[size_t(std::clamp(index, 0, 5))]; }

    AsciiString name;
    std::array<int, 6> values{}; // for each material
    int gold = 0;
    float goldFactor = 0;
    float xpFactor = 0;
    float xpSureShare = 0;             // the share that doesn't depend on the score
    std::array<int, 6> orderedSlots{}; // by value, largest first
};

struct ArcadeGameModeMeta
{
    DefRef<DefGameMode> mode;
    int64_t duration = 0; // seconds
    int energyCost = 0;
    int storyLab = 0;
    int rewardSet = -1; // index of the set
};

struct ArcadeSnapshot
{
    struct Slot
    {
        int mode = -1; // index of the row
        uint64_t start = 0;
        uint64_t end = 0;
    };
    std::array<Slot, 3> slots;
};

struct FactoryBuildingMeta
{
    struct Level
    {
        int capacity = 0;
        float hours = 0; // time to produce one
        int price = 0;
        bool isPaidWithHC = false;
        int xpLevel = 0; // the level that the player needs
    };
    const Level* GetLevel(int level) const { return NearestOf(levels, level); }

    AsciiString name;
    RewardType rewardType = RewardType::None;
    std::vector<Level> levels;
};

struct FactoryQuestMeta
{
    AsciiString name;
    RewardType rewardType = RewardType::None;
    int amount = 0;
    float hours = 0;
};

// What a player can get for watching an ad.
struct PendingBagMeta
{
    int GetAdReward(int collected, bool roundsDown) const;

    int expectedCollected = 0;
    int capacity = 0;
    int maxBags = 0;
    int baseAd = 0;
    float minExtraAd = 0;
    float maxExtraAd = 0;
};

struct AdCurrenciesMeta
{
    struct Currency
    {
        float base = 0;
        float step = 0;
    };
    Currency coins;
    Currency gems;
    Currency xp;
    Currency energy;
};

struct AdSetMeta // factors of the four currencies
{
    AsciiString name;
    std::array<int, 4> values{};
};

enum class InterstitialPlacement
{
    Results,
    ResultsArcade,
    Revive,
    Shop,
    ShopCoins,
    ShopTokens,
    ShopEnergy,
    StartGame,
    EndGame
};
template <>
inline constexpr auto NamesOf<InterstitialPlacement> = MakeNames("Results", "Results_Arcade", "Revive", "Shop",
                                                                 "Shop_Coins", "Shop_Tokens", "Shop_Energy",
                                                                 "Start_Game", "End_Game");

struct InterstitialMeta
{
    InterstitialPlacement placement = InterstitialPlacement::Results;
    int value = 0;
};

enum class ShopCurrency
{
    HC,
    RealMoney,
    Ad
};
template <>
inline constexpr auto NamesOf<ShopCurrency> = MakeNames("hc", "real_money", "ad");

enum class ShopCategory
{
    Gold,
    Gems,
    Gacha,
    Energy,
    SkinHero,
    SkinJetpack,
    Offer
};
template <>
inline constexpr auto NamesOf<ShopCategory> =
    MakeNames("gold", "gems", "gacha", "energy", "skin_hero", "skin_jetpack", "offer").OrElse(8);

struct OfferContent
{
    enum class Kind
    {
        Coins,
        HC,
        GachaTokens,
        Energy,
        HeroSkin,
        JetpackSkin
    };
    Kind kind = Kind::Coins;
    float amount = 0;
    AsciiString id; // of skins
};

struct ShopItemMeta
{
    AsciiString id;
    AsciiString productId; // in the store, for real money
    ShopCategory category = ShopCategory::Gold;
    ShopCurrency currency = ShopCurrency::HC;
    float price = 0;
    float amount = 0;
    float hours = 0; // an offer's duration, or the time between two ads
    int count = 0;   // how many ads in that time
    std::vector<OfferContent> contents;
};
}
