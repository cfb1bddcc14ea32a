/*
 * Fills MetaTables from three CSV texts: one for the game's balance, one for advertisements and
 * one for the shop. ReadMeta, ReadAds and ReadShop each make a Reader for their text and call its
 * methods, which find their sections by keyword and copy cells into the tables by fixed positions.
 * Mistakes in the content go to the shared ContentFaults and reading goes on. Some steps build on
 * earlier ones: offers need the shop items, the advertisement sequence needs its sets, and the
 * arcade schedule needs the game modes.
 */
#include "engine/core/Duration.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefShopItem.h"
#include "game/defs/DefWowMoment.h"
#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"
#include "game/defs/TableSection.h"

#include <charconv>
#include <numeric>

namespace Tavrel
{
namespace
{
// Only reports the fault. The caller goes on and may still store the id.
void CheckId(const TableSection& section, int column, int row, std::string_view id, const DefKind& kind)
{
    if (!kind.records->FindRecordById(id))
        section.AddFault(column, row, Format("names no record of json/{0}.json", kind.list));
}

// Rows for upgrades that nothing can get would be ignored.
int CountUpgrades(const TableSection& section, int column, int row, int most = MaxUpgradeLevel)
{
    const int count = section.CountRows(column, row);
    // The fault points at the first surplus row. With 12 rows from row 4 and a limit of 10, that
    // is row 14, and 10 is returned.
    if (count > most)
        section.AddFault(column, row + most, Format("comes after the last of {0} rows", most));
    return std::min(count, most);
}

// Reads one table, section by section, into the fields of MetaTables. In most sections the first two rows are labels.
class Reader
{
public:
    Reader(MetaTables& tables, std::string_view text, const char* file, ContentFaults& faults)
        : tables(tables), table(text), file(file), faults(faults)
    {
    }

    void ReadJetpacks();
    void ReadRuns();
    void ReadGacha();
    void ReadPowerups();
    void ReadWowMoments();
    void ReadBadges();
    void ReadDailyMissions();
    void ReadDailyLogin();
    void ReadCurrencies();
    void ReadXpLevels();
    void ReadStickers();
    void ReadBossRush();
    void ReadSeason();
    void ReadArcade();
    void ReadFactory();

    void ReadPendingBags();
    void ReadAdSets();
    void ReadInterstitials();

    void ReadShopItems();
    void ReadOffers();

private:
    // The keyword selects the section, and the file name and fault list go along so that a section
    // can report its own faults.
    TableSection Section(const char* keyword) { return {table, file, keyword, faults}; }

    // The record whose id is in the cell
    template <typename T>
    const T* Find(const TableSection& section, int column, int row) const
    {
        // The fault is added here, so callers needn't report a missing record again. They store
        // the result as it is, and ReadMeta later removes the jetpacks, power-ups, wow moments and
        // badges that have none.
        CheckId(section, column, row, section.Text(column, row), KindOf<T>);
        return GetDefs<T>().FindById(section.Text(column, row));
    }

    // The tables and the fault list belong to the caller and must outlive the Reader. Each Reader
    // here is a local variable of the function that was given them.
    MetaTables& tables;
    CsvTable table;
    const char* file;
    ContentFaults& faults;
};

void Reader::ReadJetpacks()
{
    // A jetpack takes a pair of columns. The second one holds the id, price and needed kudos in
    // rows 0 to 2, and the levels use both columns from row 4 on.
    const TableSection section = Section("JETPACKS");
    const int columns = section.CountColumns(0, 0);
    if (columns % 2 != 0)
        section.AddFault("each jetpack needs two columns with text in the first row");
    // The first column decides the number of levels for all jetpacks, so a shorter list further
    // right is still read to that depth.
    const int levels = section.CountRows(0, 4);
    // A last column without a partner is left out: 5 columns give the jetpacks at columns 0 and 2.
    for (int column = 0; column + 1 < columns; column += 2)
    {
        JetpackMeta& jetpack = tables.jetpacks.emplace_back();
        jetpack.jetpack = Find<DefJetpack>(section, column + 1, 0);
        jetpack.price = section.Int(column + 1, 1);
        jetpack.kudosNeeded = section.Int(column + 1, 2);
        for (int row = 4; row < 4 + levels; ++row)
            jetpack.levels.push_back({section.Int(column, row), section.Int(column + 1, row)});
    }
}

void Reader::ReadRuns()
{
    const TableSection energy = Section("ENERGY");
    // This section is upright: column 1 holds one value per row, in the order of the fields. Most
    // of the sections below have their values side by side in row 2.
    tables.energy = {energy.Int(1, 2), energy.Int(1, 3), energy.Int(1, 4), energy.Int(1, 5)};

    const TableSection revive = Section("REVIVE");
    tables.reviveCosts = revive.Column(0, 2);
    tables.maxRevives = revive.Int(1, 2);
    // Revives for advertisements count within the total, so a limit of 5 with a total of 3 becomes
    // 3.
    tables.maxAdRevives = std::min(tables.maxRevives, revive.Int(2, 2));

    const TableSection endlessRevive = Section("REVIVE_ENDLESS");
    tables.endlessReviveCost = endlessRevive.Int(0, 2);
    tables.endlessMaxRevives = endlessRevive.Int(1, 2);

    const TableSection endless = Section("ENDLESS_MODE");
    tables.endlessStoryLab = endless.Int(0, 2);
    tables.endlessKudosFactor = endless.Float(1, 2);

    const TableSection challenge = Section("CHALLENGE_MODE");
    tables.challengeMode = {challenge.Int(0, 2), challenge.Float(1, 2), challenge.Float(2, 2)};

    tables.rateUsStoryLab = Section("RATE_US").Int(0, 2);
}

void Reader::ReadGacha()
{
    const TableSection research = Section("RESEARCH");
    tables.research = {research.Int(0, 2), research.Int(1, 2), research.Int(2, 2), research.Int(3, 2)};

    const TableSection gacha = Section("GACHA");
    const TableSection kinds = Section("MAX_DIF_TYPES");
    const TableSection duplicates = Section("POW_DUPLICATES");
    // Counted once in the first column and used for each rarity, so that all of them get equally
    // many levels.
    const int upgrades = CountUpgrades(duplicates, 0, 4);
    tables.maxDifTypeThresholds = kinds.Column(0, 2);
    for (int i = 0; i < int(tables.gachaRarities.size()); ++i)
    {
        GachaRarityMeta& rarity = tables.gachaRarities[size_t(i)];
        // The same rarity sits in different places: row 2 + i of GACHA, column 1 + i of
        // MAX_DIF_TYPES and column i of POW_DUPLICATES. The order of gachaRarities must fit all
        // three.
        const int row = 2 + i;
        rarity.weight = gacha.Int(1, row);
        rarity.pityLimit = gacha.Int(2, row);
        rarity.minCards = gacha.Int(3, row);
        rarity.maxCards = gacha.Int(4, row);
        rarity.coinsPerCard = gacha.Int(5, row);
        // Keeps the limit from falling as the thresholds go on: cells of 1, 3 and 2 are stored as
        // 1, 3 and 3.
        int most = 0;
        for (size_t k = 0; k < tables.maxDifTypeThresholds.size(); ++k)
            rarity.maxKinds.push_back(most = std::max(most, kinds.Int(1 + i, 2 + int(k))));
        for (int level = 0; level < upgrades; ++level)
            rarity.duplicatesPerLevel.push_back(duplicates.Int(i, 4 + level));
    }
}

void Reader::ReadPowerups()
{
    const TableSection costs = Section("POW_COST");
    const int upgrades = CountUpgrades(costs, 0, 4);
    // The column number is also the index in powerupCosts, so a column can't be moved without
    // changing which cost type it belongs to.
    for (int type = 0; type < int(tables.powerupCosts.size()); ++type)
        for (int level = 0; level < upgrades; ++level)
            tables.powerupCosts[size_t(type)].push_back(costs.Int(type, 4 + level));

    const TableSection section = Section("POWERUPS");
    // Three rows describe one power-up: id, rarity and cost type. The division drops an unfinished
    // group, so 8 rows give 2 power-ups.
    for (int i = 0; i < section.CountRows(0, 1) / 3; ++i)
    {
        const int row = 1 + 3 * i;
        PowerupMeta& powerup = tables.powerups.emplace_back();
        powerup.powerup = Find<DefPowerup>(section, 1, row);
        powerup.rarity = section.Name<PowerupRarity>(1, row + 1, "isn't a rarity", PowerupRarity::Uncommon);
        powerup.costType =
            section.Name<PowerupCostType>(1, row + 2, "isn't a kind of power-up cost", PowerupCostType{});
    }
}

void Reader::ReadWowMoments()
{
    const TableSection section = Section("WOW");
    // Here the id stands in the first column of a pair, unlike in JETPACKS, and the columns are
    // counted in row 3, below the ids.
    for (int column = 0; column + 1 < section.CountColumns(0, 3); column += 2)
    {
        WowMomentMeta& moment = tables.wowMoments.emplace_back();
        moment.moment = Find<DefWowMoment>(section, column, 2);
        // Counted anew for each moment, so that they can differ in their number of levels.
        const int upgrades = CountUpgrades(section, column, 4);
        for (int level = 0; level < upgrades; ++level)
            moment.levels.push_back({section.Int(column, 4 + level), section.Int(column + 1, 4 + level)});
    }
}

void Reader::ReadBadges()
{
    const TableSection coins = Section("BADGES_COST_COINS");
    // The first column sets the number of upgrades for all the coin cost types.
    const int upgrades = CountUpgrades(coins, 0, 4);
    for (int type = 0; type < int(tables.badgeCoinCosts.size()); ++type)
        for (int level = 0; level < upgrades; ++level)
            tables.badgeCoinCosts[size_t(type)].push_back(coins.Int(type, 4 + level));

    const TableSection materials = Section("BADGES_COST_MATERIALS");
    // The distance from one evolution to the next. Only the first 9 of the 12 rows are read:
    // evolution 0 uses rows 4 to 12, and evolution 1 starts at row 16.
    constexpr int RowsPerEvolution = 12;
    for (int evolution = 0; evolution < 6; ++evolution)
    {
        auto& costs = tables.badgeMaterialCosts[size_t(evolution)];
        for (int upgrade = 0; upgrade < 9; ++upgrade)
        {
            int used = 0;
            for (int material = 0; material < 6; ++material)
            {
                // The table has materials as columns and upgrades as rows, while the array is
                // indexed by evolution, then material, then upgrade.
                int& cost = costs[size_t(material)][size_t(upgrade)];
                cost = materials.Int(material, 4 + RowsPerEvolution * evolution + upgrade);
                used += cost > 0;
            }
            // Costs above the limit are reported but stay in the table. The message counts
            // evolutions and upgrades from 1, the loops from 0.
            if (used > 3)
                materials.AddFault(Format("Evo_{0}, upgrade {1}: no more than 3 materials can be asked for",
                                          evolution + 1, upgrade + 1));
        }
    }

    const TableSection section = Section("BADGES");
    // Grouped like POWERUPS, with three rows each: id, material cost type and coin cost type.
    for (int i = 0; i < section.CountRows(0, 1) / 3; ++i)
    {
        const int row = 1 + 3 * i;
        BadgeMeta& badge = tables.badges.emplace_back();
        badge.badge = Find<DefBadge>(section, 1, row);
        badge.materialCostType =
            section.Name<BadgeMaterialCostType>(1, row + 1, "isn't a kind of material cost", BadgeMaterialCostType{});
        badge.coinCostType =
            section.Name<BadgeCoinCostType>(1, row + 2, "isn't a kind of badge cost", BadgeCoinCostType{});
    }
}

void Reader::ReadDailyMissions()
{
    const TableSection section = Section("DAILY_MISSIONS");
    // The number of tiers comes from the array, not from the table. Each cell can list several
    // numbers, and columns 1 to 6 follow the order of the tier's fields.
    for (int i = 0; i < int(tables.dailyMissionTiers.size()); ++i)
        tables.dailyMissionTiers[size_t(i)] = {section.Ints(1, 2 + i), section.Ints(2, 2 + i), section.Ints(3, 2 + i),
                                               section.Ints(4, 2 + i), section.Ints(5, 2 + i), section.Ints(6, 2 + i)};
}

// A reward is an amount or the id of a thing.
Reward ReadReward(const TableSection& section, int typeColumn, int row)
{
    // Rewards whose value is an id, with the list that id must be in. For a type that isn't here,
    // the text isn't checked against any records.
    static constexpr std::pair<RewardType, const DefKind*> Things[] = {
        {RewardType::Jetpack, &KindOf<DefJetpack>},
        {RewardType::Wow, &KindOf<DefWowMoment>},
        {RewardType::Powerup, &KindOf<DefPowerup>},
        {RewardType::Badge, &KindOf<DefBadge>},
        {RewardType::Building, &KindOf<DefFactoryBuilding>},
        {RewardType::SkinHero, &KindOf<DefHeroSkin>},
        {RewardType::SkinJetpack, &KindOf<DefJetpackSkin>},
        {RewardType::Avatar, &KindOf<DefAvatar>},
        {RewardType::Trophy, &KindOf<DefTrophy>}};
    const AsciiString& text = section.Text(typeColumn + 1, row);
    const auto type = section.Name<RewardType>(typeColumn, row, "isn't a kind of reward");
    for (const auto& [thing, kind] : Things)
        if (type == thing)
            CheckId(section, typeColumn + 1, row, text, *kind);
    // Parsing stops at a leading space, so the text is trimmed first. The copy needs a name
    // because the two pointers below refer to its characters.
    const AsciiString digits = text.Trim();
    int amount = 0; // decimal, even with leading zeros
    // An id that doesn't start with a number leaves the amount at 0, as does a number too big for
    // an int. "007" gives 7.
    std::from_chars(digits.View().data(), digits.View().data() + digits.GetLength(), amount);
    // Both the text and the amount are stored, and the type tells which of them counts.
    return {type, text, amount};
}

void Reader::ReadDailyLogin()
{
    const TableSection section = Section("DAILY_LOGIN");
    // The days follow the order of the rows, and the first column isn't read. A day can't be left
    // out without moving up all the later ones.
    for (int day = 0; day < section.CountRows(1, 2); ++day)
        tables.dailyLoginRewards.push_back(ReadReward(section, 1, 2 + day));

    const TableSection replacement = Section("DAILY_LOGIN_REWARD_REPLACEMENT");
    for (int row = 2; row < 2 + replacement.CountRows(0, 2); ++row)
        tables.dailyLoginReplacements.push_back({replacement.Int(0, row),
                                                 replacement.Name<RewardType>(1, row, "isn't a kind of reward"),
                                                 replacement.Int(2, row)});
}

void Reader::ReadCurrencies()
{
    const TableSection general = Section("CURRENCY_GENERAL");
    tables.currencyGeneral = {general.Float(1, 2), general.Float(1, 3), general.Float(1, 4), general.Int(1, 5)};

    const TableSection perLab = Section("CURRENCY_PER_LAB");
    // Counted in column 1, where the first value is, as column 0 isn't used.
    for (int row = 2; row < 2 + perLab.CountRows(1, 2); ++row)
        tables.currencyPerLab.push_back({perLab.Int(1, row), perLab.Float(2, row)});

    const TableSection endless = Section("CURRENCY_ENDLESS");
    tables.currencyEndless = {endless.Float(1, 2), endless.Float(1, 3), endless.Float(1, 4), endless.Int(1, 5),
                              endless.Int(1, 6),   endless.Float(1, 7), endless.Float(1, 8)};
}

void Reader::ReadXpLevels()
{
    const TableSection section = Section("XP");
    // The table gives the XP for each step, but the sum so far is stored: steps of 0, 100 and 150
    // become 0, 100 and 250.
    int total = 0;
    for (int i = 0; i < section.CountRows(0, 2); ++i)
    {
        const int row = 2 + i;
        XpLevelMeta& level = tables.xpLevels.emplace_back();
        level.xp = total += section.Int(1, row);
        // Levels count from 0 by their place in the table. The text in the first column only
        // serves to count the rows.
        level.level = i;
        if (!section.Text(2, row).IsEmpty())
            level.rewards[0] = ReadReward(section, 2, row);
        // The second reward needs both a type and a value, whereas the first is read as soon as it
        // has a type.
        if (!section.Text(4, row).IsEmpty() && !section.Text(5, row).IsEmpty())
            level.rewards[1] = ReadReward(section, 4, row);
    }
}

void Reader::ReadStickers()
{
    const TableSection stickies = Section("STICKIES");
    // The three numbers of a row stay together as one pause, in the order of the table.
    for (int row = 2; row < 2 + stickies.CountRows(0, 2); ++row)
        tables.stickerPauses.push_back({stickies.Int(0, row), stickies.Int(1, row), stickies.Int(2, row)});
    tables.stickiesPerDay = Section("STICKERS").Int(0, 2);
    tables.stickerPrices = Section("STICKER_PRICES").Column(1, 2);
}

void Reader::ReadBossRush()
{
    const TableSection section = Section("BOSS_RUSH");
    BossRushMeta& values = tables.bossRush;
    // Ties each label to the field it fills, so that the rows can come in any order. A label that
    // isn't known is ignored, and a field whose label is absent keeps its value.
    const std::pair<std::string_view, int*> amounts[] = {{"gold_amount", &values.gold},
                                                         {"mat_hi_amount", &values.materialsHigh},
                                                         {"mat_med_amount", &values.materialsMedium},
                                                         {"mat_low_amount", &values.materialsLow}};
    for (int row = 2; row < 2 + section.CountRows(0, 2); ++row)
    {
        // Kept out of the list above because it is a fraction and the others are whole numbers.
        if (section.Text(0, row) == "xp_multiplier")
            values.xpMultiplier = section.Float(1, row);
        for (const auto& [label, amount] : amounts)
            if (section.Text(0, row) == label)
                *amount = section.Int(1, row);
    }
}

void Reader::ReadSeason()
{
    constexpr int TotalPoints = 15000;
    const TableSection section = Section("SEASON_EVENTS");
    size_t tiers = 0;
    int total = 0;
    for (int i = 0; i < section.CountRows(0, 2); ++i)
    {
        // The number must match the row's place, so remarks have to come after the tiers. In 1, 2,
        // remark, 3 the last row would have to say 4 and is passed over, which shows up as a wrong
        // count below.
        if (section.Text(0, 2 + i).Trim() != std::to_string(i + 1)) // a total, or a remark
            continue;
        // Surplus tiers aren't stored, which keeps the arrays within bounds, but they still count
        // towards the check at the end.
        if (tiers < MetaTables::SeasonTiers)
        {
            // A tier starts where the one before it ends: 500 and then 700 points give 0 to 500
            // and 500 to 1200.
            tables.seasonTierStart[tiers] = total;
            tables.seasonTierEnd[tiers] = total + section.Int(1, 2 + i);
        }
        total += section.Int(1, 2 + i);
        ++tiers;
    }
    // The numbers in the message are plain text, so they must be changed together with SeasonTiers
    // and TotalPoints.
    if (tiers != MetaTables::SeasonTiers || total != TotalPoints)
        section.AddFault(Format("15 tiers with 15000 points in all are needed; there are {0} with {1}", tiers, total));
}

void Reader::ReadArcade()
{
    // The sets are read before the game modes, which refer to them by index.
    const TableSection sets = Section("ARCADE_REWARDS_SETS");
    for (int row = 2; row < 2 + sets.CountRows(0, 2); ++row)
    {
        ArcadeRewardSetMeta& set = tables.arcadeRewardSets.emplace_back();
        set.name = sets.Text(0, row);
        for (int slot = 0; slot < 6; ++slot)
            set.values[size_t(slot)] = sets.Int(1 + slot, row);
        set.gold = sets.Int(7, row);
        set.goldFactor = sets.Float(8, row);
        set.xpFactor = sets.Float(9, row);
        set.xpSureShare = sets.Float(10, row);
        // Lists the slots from the highest value to the lowest. Equal ones keep their order:
        // values of 5, 9, 5, 1, 0 and 0 give the slots 1, 0, 2, 3, 4 and 5.
        std::iota(set.orderedSlots.begin(), set.orderedSlots.end(), 0);
        std::stable_sort(set.orderedSlots.begin(), set.orderedSlots.end(),
                         [&](int a, int b) { return set.GetValue(a) > set.GetValue(b); });
    }

    const TableSection modes = Section("ARCADE_GAME_MODES");
    for (int row = 2; row < 2 + modes.CountRows(1, 2); ++row)
    {
        ArcadeGameModeMeta& mode = tables.arcadeGameModes.emplace_back();
        // Unlike Find, this adds no fault when the id isn't known, and ReadMeta doesn't remove
        // such rows afterwards.
        mode.mode = GetDefs<DefGameMode>().FindById(modes.Text(1, row));
        // The table is in hours and the schedule in seconds, so 2 becomes 7200.
        mode.duration = modes.Int(2, row) * SecondsPerHour;
        mode.energyCost = modes.Int(3, row);
        mode.storyLab = modes.Int(4, row);
        // Stops at the first set with the name. Without a match the index stays negative, and
        // FindRewardSet returns null for the mode.
        for (size_t i = 0; i < tables.arcadeRewardSets.size() && mode.rewardSet < 0; ++i)
            if (tables.arcadeRewardSets[i].name == modes.Text(5, row))
                mode.rewardSet = int(i);
    }
}

void Reader::ReadFactory()
{
    const TableSection section = Section("FACTORY_BUILDINGS");
    constexpr int ColumnsPerBuilding = 5;
    // Buildings may have one row more than other things that are upgraded. The count is taken from
    // the first building and used for all.
    const int levels = CountUpgrades(section, 0, 3, MaxUpgradeLevel + 1);
    const int columns = section.CountColumns(0, 2);
    if (columns % ColumnsPerBuilding != 0)
        section.AddFault("each building needs five columns with text in the third row");
    // Only whole groups of five are read: 12 columns give two buildings, and the last two columns
    // are left out.
    for (int column = 0; column + ColumnsPerBuilding <= columns; column += ColumnsPerBuilding)
    {
        FactoryBuildingMeta& building = tables.factoryBuildings.emplace_back();
        building.name = section.Text(column + 1, 0);
        building.rewardType = section.Name<RewardType>(column + 1, 1, "isn't a kind of reward");
        for (int row = 3; row < 3 + levels; ++row)
        {
            // Only "hc" sets the flag of a level. Any other text counts as gold, after the fault.
            const AsciiString& currency = section.Text(column + 3, row);
            if (currency != "gold" && currency != "hc")
                section.AddFault(column + 3, row, "is neither gold nor hc");
            building.levels.push_back({section.Int(column, row), section.Float(column + 1, row),
                                       section.Int(column + 2, row), currency == "hc", section.Int(column + 4, row)});
        }
    }

    const TableSection quests = Section("FACTORY_QUESTS");
    // A quest is one row: its name, the kind of reward and two numbers.
    for (int row = 2; row < 2 + quests.CountRows(0, 2); ++row)
        tables.factoryQuests.push_back({quests.Text(0, row), quests.Name<RewardType>(1, row, "isn't a kind of reward"),
                                        quests.Int(2, row), quests.Float(3, row)});
}

void Reader::ReadPendingBags()
{
    // Pairs of columns, with a key and a value, below the currency's name
    const TableSection section = Section("PENDING_BAGS");
    // A single column at the end isn't a pair, so 7 columns give 3.
    const int pairs = section.CountColumns(0, 1) / 2;
    // The order here is the index in pendingBags: 0 for coins, 1 for hc and 2 for xp.
    constexpr const char* Names[] = {"coins", "hc", "xp"};
    for (size_t bag = 0; bag < std::size(Names); ++bag)
    {
        int column = 0;
        // The name stands above the values, in the second column of its pair. If no pair has it,
        // the search stops just past the last one.
        while (column < 2 * pairs && section.Text(column + 1, 1) != Names[bag])
            column += 2;
        // Keys are searched by name, so their order in the table doesn't matter and can differ
        // between the bags.
        const auto find = [&](std::string_view key)
        {
            for (int row = 2; row < 2 + section.CountRows(column, 2); ++row)
                if (section.Text(column, row) == key)
                    return row;
            section.AddFault(Format("{0} has no {1}", Names[bag], key));
            return -1;
        };
        const auto integer = [&](std::string_view key) { return section.Int(column + 1, find(key)); };
        const auto number = [&](std::string_view key) { return section.Float(column + 1, find(key)); };
        tables.pendingBags[bag] = {integer("expected_collected"), integer("pending_bag_capacity"),
                                   integer("max_pending_bags"),   integer("base_ad"),
                                   number("min_extra_ad"),        number("max_extra_ad")};
    }
}

void Reader::ReadAdSets()
{
    const TableSection currencies = Section("SS_CURRENCIES");
    // A currency has its two numbers below each other in rows 2 and 3. Only every second column is
    // used, from 1 to 7.
    const auto currency = [&](int column) {
        return AdCurrenciesMeta::Currency{currencies.Float(column, 2), currencies.Float(column, 3)};
    };
    tables.adCurrencies = {currency(1), currency(3), currency(5), currency(7)};

    const TableSection sets = Section("SS_SETS");
    for (int row = 2; row < 2 + sets.CountRows(0, 2); ++row)
        tables.adSets.push_back(
            {sets.Text(0, row), {sets.Int(1, row), sets.Int(2, row), sets.Int(3, row), sets.Int(4, row)}});

    const TableSection sequence = Section("SS_SEQUENCE");
    for (int row = 2; row < 2 + sequence.CountRows(0, 2); ++row)
    {
        // The sequence stores positions in adSets, so that list must be complete by now and keep
        // its order. With sets A and B, the sequence B, A, B becomes 1, 0, 1.
        const auto set = std::find_if(tables.adSets.begin(), tables.adSets.end(),
                                      [&](const AdSetMeta& each) { return each.name == sequence.Text(0, row); });
        // An unknown name is left out after the fault, so the later entries move up.
        if (set == tables.adSets.end())
            sequence.AddFault(0, row, "is none of SS_SETS");
        else
            tables.adSequence.push_back(size_t(set - tables.adSets.begin()));
    }
}

void Reader::ReadInterstitials()
{
    tables.arcadeRewardMultiplier = Section("ARCADE_REWARD_MULTIPLIER").Int(0, 2);

    const TableSection runs = Section("INTERSTITIALS_RUNS");
    for (int row = 2; row < 2 + runs.CountRows(0, 2); ++row)
        tables.interstitials.push_back(
            {runs.Name<InterstitialPlacement>(0, row, "isn't a place for an advertisement"), runs.Int(1, row)});

    const TableSection misc = Section("INTERSTITIALS_MISC");
    tables.interstitialLimit = misc.Int(1, 2);
    // Only 1 turns this on; any other number means off.
    tables.resetsInterstitialsAfterAd = misc.Int(1, 3) == 1;
}

void Reader::ReadShopItems()
{
    const TableSection section = Section("SHOP");
    for (int row = 2; row < 2 + section.CountRows(0, 2); ++row)
    {
        const auto category = section.Name<ShopCategory>(5, row, "isn't a category of the shop");
        const auto currency = section.Name<ShopCurrency>(2, row, "is nothing to pay with");
        // Such rows are dropped, because the category is the index into the shop's lists and an
        // item needs a known currency.
        if (size_t(category) >= tables.shop.size() || int(currency) == NamesOf<ShopCurrency>.unknown)
            continue;
        CheckId(section, 0, row, section.Text(0, row), KindOf<DefShopItem>);
        // Asked before the row is added, so that it can't match itself. A second row is reported
        // but still added.
        if (tables.FindShopItem(section.Text(0, row)))
            section.AddFault(0, row, "has two rows");
        // Prices in HC are whole numbers, while the others may have decimals.
        const float price = currency == ShopCurrency::HC ? float(section.Int(3, row)) : section.Float(3, row);
        if (price == 0 && currency != ShopCurrency::Ad)
            section.AddFault(3, row, "isn't a price"); // it would cost nothing
        // The contents of an offer aren't in this section. ReadOffers adds them to the items
        // stored here.
        tables.shop[size_t(category)].push_back({section.Text(0, row),
                                                 section.Text(4, row),
                                                 category,
                                                 currency,
                                                 price,
                                                 section.Float(6, row),
                                                 section.Float(8, row),
                                                 section.Int(9, row),
                                                 {}});
    }
}

void Reader::ReadOffers()
{
    const TableSection section = Section("OFFER");
    for (int row = 2; row < 2 + section.CountRows(0, 2); ++row)
    {
        // Only the offers are searched, so an id from another category of the shop is a fault too.
        auto& offers = tables.shop[size_t(ShopCategory::Offer)];
        const auto offer = std::find_if(offers.begin(), offers.end(),
                                        [&](const ShopItemMeta& item) { return item.id == section.Text(0, row); });
        if (offer == offers.end())
        {
            section.AddFault(0, row, "is none of the offers in SHOP");
            continue;
        }
        // Columns 1 to 4 are amounts, and an amount that isn't above 0 adds nothing. The column
        // gives the kind by a cast, so the columns must follow the order of OfferContent::Kind.
        for (int kind = 0; kind < 4; ++kind)
            if (const float amount = section.Float(1 + kind, row); amount > 0)
                offer->contents.push_back({OfferContent::Kind(kind), amount, {}});
        // Columns 5 and 6 hold lists of skins, for heroes and then for jetpacks. Each id becomes
        // an entry of its own with an amount of 1.
        for (int kind = 4; kind < 6; ++kind)
            for (const AsciiString& id : section.Texts(1 + kind, row))
            {
                CheckId(section, 1 + kind, row, id, kind == 4 ? KindOf<DefHeroSkin> : KindOf<DefJetpackSkin>);
                offer->contents.push_back({OfferContent::Kind(kind), 1, id});
            }
    }
}
}

// Most of these methods append to lists without clearing them, so the tables should be empty
// before the call; a second one would add the same rows again.
void MetaTables::ReadMeta(std::string_view text, ContentFaults& faults)
{
    Reader reader(*this, text, "csv/meta.csv", faults);
    reader.ReadJetpacks();
    reader.ReadRuns();
    reader.ReadGacha();
    reader.ReadPowerups();
    reader.ReadWowMoments();
    reader.ReadBadges();
    reader.ReadDailyMissions();
    reader.ReadDailyLogin();
    reader.ReadCurrencies();
    reader.ReadXpLevels();
    reader.ReadStickers();
    reader.ReadBossRush();
    reader.ReadSeason();
    reader.ReadArcade();
    reader.ReadFactory();
    // Rows without a record are useless.
    std::erase_if(jetpacks, [](const JetpackMeta& row) { return !row.jetpack; });
    std::erase_if(powerups, [](const PowerupMeta& row) { return !row.powerup; });
    std::erase_if(wowMoments, [](const WowMomentMeta& row) { return !row.moment; });
    std::erase_if(badges, [](const BadgeMeta& row) { return !row.badge; });
    // Comes last, as it needs the durations from ReadArcade. The snapshots refer to the modes by
    // index, so arcadeGameModes mustn't be reordered afterwards.
    BuildArcadeSchedule();
}

void MetaTables::ReadAds(std::string_view text, ContentFaults& faults)
{
    // The file name is only used to tell where a fault is; the text itself is passed in.
    Reader reader(*this, text, "csv/ads.csv", faults);
    reader.ReadPendingBags();
    reader.ReadAdSets();
    reader.ReadInterstitials();
}

void MetaTables::ReadShop(std::string_view text, ContentFaults& faults)
{
    Reader reader(*this, text, "csv/shop.csv", faults);
    // Must come before ReadOffers, which only adds to items that are already in the shop.
    reader.ReadShopItems();
    reader.ReadOffers();
}
}
