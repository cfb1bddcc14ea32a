#pragma once

#include "game/defs/DefDatabase.h"
#include "game/defs/MetaRows.h"

#include <functional>

namespace Tavrel
{
class CsvTable;

// The balancing tables: what things cost, give and require. They come from three files in the folder "csv". Levels and
// indices are clamped to a table's size; an empty table gives 0 or null.
class MetaTables : public OptionalSingleton<MetaTables>
{
public:
    // Reads a table. Missing ones change nothing. The faults name the wrong cells.
    void Load(ContentFaults& faults);
    void ReadMeta(std::string_view text, ContentFaults& faults);
    void ReadAds(std::string_view text, ContentFaults& faults);
    void ReadShop(std::string_view text, ContentFaults& faults);

    // Things to own and upgrade
    const JetpackMeta* FindJetpack(const DefJetpack* jetpack) const; // jetpacks without a row get the last one
    const PowerupMeta* FindPowerup(const DefPowerup* powerup) const;
    const WowMomentMeta* FindWowMoment(const DefWowMoment* moment) const;
    const BadgeMeta* FindBadge(const DefBadge* badge) const;
    int GetPowerupUpgradeCost(const PowerupMeta& powerup, int level) const;
    int GetDuplicatesNeeded(const PowerupMeta& powerup, int level) const;
    int GetBadgeCoinCost(const BadgeMeta& badge, int level) const;
    std::optional<MaterialCost> GetBadgeMaterialCost(const BadgeMeta& badge, int level, int slot) const; // 0 to 2
    int GetStickerPrice(int tier) const;

    // The card draw
    PowerupRarity PickRarity() const;
    static PowerupRarity LowerRarity(PowerupRarity rarity);
    int DrawCardCount(PowerupRarity rarity) const;
    struct PowerupOwner
    {
        std::function<int(const DefPowerup&)> getLevel; // -1 when it is not owned
        int researches = 0;                             // completed ones; over time, more kinds can be drawn
        std::vector<const DefPowerup*> pending;         // drawn but not yet given
    };
    const PowerupMeta* PickPowerup(const PowerupOwner& owner, PowerupRarity rarity) const;

    // Runs
    int GetReviveCost(int revives) const;
    int GetLabBase(const DefLab* lab) const;     // the most experience that a run can give there
    float GetLabFactor(const DefLab* lab) const; // for coins
    int GetLabExperience(const DefLab* lab) const;
    int GetLabBonusExperience(const DefLab* lab) const;
    int GetLabBossExperience(const DefLab* lab) const;
    int DrawStickerPause(int points) const; // seconds until the next one in an endless run; 0: none comes

    // Rewards for progress
    const XpLevelMeta* FindXpLevelWithReward(RewardType type, std::string_view id, int which) const;
    const XpLevelMeta* FindXpLevelWithBadgeSlot(int slot) const; // slots count from 0
    int GetXpLevel(int xp) const;                                // the number of levels reached
    bool HasDailyLoginReward(RewardType type, std::string_view id) const;
    const DailyLoginReplacement* FindDailyLoginReplacement(int day) const;
    int GetEventLevel(int points) const; // 0 to 14
    int GetEventLevelStart(int level) const { return size_t(level) < SeasonTiers ? seasonTierStart[size_t(level)] : 0; }
    int GetEventLevelEnd(int level) const { return size_t(level) < SeasonTiers ? seasonTierEnd[size_t(level)] : 1; }

    // The arcade: three games are on offer at a time, and they change by the clock
    const ArcadeGameModeMeta* FindArcadeGameMode(const DefGameMode* mode) const;
    const ArcadeRewardSetMeta* FindRewardSet(const DefGameMode* mode) const;
    const ArcadeRewardSetMeta* FindRewardSet(std::string_view name) const;
    const ArcadeSnapshot* FindSnapshot(uint64_t scheduleTime) const;
    struct ScheduleTime
    {
        uint64_t time = 0; // within the cycle
        uint64_t cycleStart = 0;
    };
    ScheduleTime GetScheduleTime(uint64_t seconds) const;

    // Factory, advertising, shop
    const FactoryBuildingMeta* FindFactoryBuilding(const DefFactoryBuilding* building) const;
    const FactoryQuestMeta* FindFactoryQuest(const DefFactoryQuest* quest) const;
    int GetInterstitialValue(InterstitialPlacement placement) const;
    const ShopItemMeta* FindShopItem(std::string_view id) const;
    const ShopItemMeta* FindStoreItem(std::string_view productId) const; // for real money
    const ShopItemMeta* FindOfferWithContent(std::string_view id) const;
    const std::vector<ShopItemMeta>& GetShopCategory(ShopCategory category) const { return shop[size_t(category)]; }

    std::vector<JetpackMeta> jetpacks;
    EnergyMeta energy;
    std::vector<int> reviveCosts; // in gems
    int maxRevives = 0;
    int maxAdRevives = 0;
    ResearchMeta research;
    std::array<GachaRarityMeta, 4> gachaRarities; // by PowerupRarity
    std::array<std::vector<int>, 4> powerupCosts; // by PowerupCostType
    std::vector<PowerupMeta> powerups;
    std::vector<int> maxDifTypeThresholds;
    std::vector<WowMomentMeta> wowMoments;
    std::array<std::vector<int>, 3> badgeCoinCosts;                        // by BadgeCoinCostType
    std::array<std::array<std::array<int, 9>, 6>, 6> badgeMaterialCosts{}; // by evolution, material and upgrade
    std::vector<BadgeMeta> badges;
    std::array<DailyMissionTier, 3> dailyMissionTiers; // by DefMission::Difficulty
    std::vector<Reward> dailyLoginRewards;
    std::vector<DailyLoginReplacement> dailyLoginReplacements;
    CurrencyGeneralMeta currencyGeneral;
    std::vector<LabCurrencyMeta> currencyPerLab; // in the order of the labs
    std::vector<XpLevelMeta> xpLevels;
    int rateUsStoryLab = 2;
    int endlessReviveCost = 0;
    int endlessMaxRevives = 0;
    EndlessCurrencyMeta currencyEndless;
    int endlessStoryLab = 0;
    float endlessKudosFactor = 1;
    std::vector<StickerPauseMeta> stickerPauses;
    int stickiesPerDay = 0;
    std::vector<int> stickerPrices;
    BossRushMeta bossRush;
    static constexpr size_t SeasonTiers = 15;
    std::array<int, SeasonTiers> seasonTierStart{};
    std::array<int, SeasonTiers> seasonTierEnd{};
    ChallengeModeMeta challengeMode;

    std::vector<ArcadeRewardSetMeta> arcadeRewardSets;
    std::vector<ArcadeGameModeMeta> arcadeGameModes;
    std::vector<ArcadeSnapshot> arcadeSchedule;
    std::vector<FactoryBuildingMeta> factoryBuildings;
    std::vector<FactoryQuestMeta> factoryQuests;

    std::array<PendingBagMeta, 3> pendingBags; // coins, gems, experience
    AdCurrenciesMeta adCurrencies;
    std::vector<AdSetMeta> adSets;
    std::vector<size_t> adSequence; // indices of sets
    int arcadeRewardMultiplier = 1;
    std::vector<InterstitialMeta> interstitials;
    int interstitialLimit = 0;
    bool resetsInterstitialsAfterAd = false;
    std::array<std::vector<ShopItemMeta>, 7> shop; // by ShopCategory

private:
    void BuildArcadeSchedule();
    const LabCurrencyMeta* FindLabCurrency(const DefLab* lab) const;
};

inline MetaTables* GetMetaTables() { return MetaTables::GetInstance(); }
}
