/*
 * Checks the way from CSV text to the rules of the game. CsvTable splits text into cells and finds
 * sections by their titles; MetaTables turns those sections into costs, schedules and card limits,
 * and collects faults instead of stopping at them. The look-ups are also tried with numbers
 * outside their tables.
 */
#include "game/defs/MetaTables.h"

#include "game/defs/CsvTable.h"
#include "game/defs/DefPowerup.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(CsvTable, FindsSectionsAndCountsTheirCells)
{
    const CsvTable table("A,,B,\r\n"
                         "1,2,3\r\n"
                         "\n"
                         "4,,\"5,6\"\n"
                         "7\n");
    EXPECT_EQ(table.GetColumnCount(), 4) << "the last one has an empty title";
    EXPECT_EQ(table.GetRowCount(), 3);
    EXPECT_EQ(table.FindColumn("B"), 2);
    EXPECT_EQ(table.FindColumn("b"), -1);
    // Positions are column, then row, without the title line and the empty line, so this is the
    // third cell of the line that starts with 4. The quotes protect the comma and stay in the
    // text.
    EXPECT_EQ(table.GetText({2, 1}), "\"5,6\"");
    EXPECT_EQ(table.GetText({2, 2}), ""); // the row has fewer cells
    EXPECT_EQ(table.CountRows({0, 0}), 3);
    // Counting stops at the first empty cell: below the 2 comes the gap in the second row.
    EXPECT_EQ(table.CountRows({1, 0}), 1);
    EXPECT_EQ(table.CountColumns({0, 0}), 3);
    EXPECT_EQ(table.CountColumns({0, 1}), 1);
    EXPECT_EQ(CsvTable("").GetText({0, 0}), "");
}

TEST(CsvTable, NoticesThatItIsDamaged)
{
    const std::string whole = AddChecksum("A,B\n1,2\n3,4\n");
    // The cut-down tables include one of the title line alone, which is still recognized as
    // damaged, so that line has to carry the checksum. A table without one passes.
    for (const auto& [table, isDamaged] : {std::pair(whole, false),
                                           {whole.substr(0, whole.find("3,4")), true},
                                           {whole.substr(0, whole.find('\n')), true},
                                           {whole + "5,6\n", true},
                                           {"A,B\n1,2\n", false}}) // one that wasn't compiled here
        EXPECT_EQ(HasWrongChecksum(table), isDamaged) << table;
    // The checksum itself mustn't show up as a cell or a column.
    EXPECT_EQ(CsvTable(whole).GetText({1, 1}), "4");
    EXPECT_EQ(CsvTable(whole).GetColumnCount(), 2);
}

TEST(MetaTables, UsesTheNearestEntryBeyondTheEnds)
{
    MetaTables tables;
    EXPECT_EQ(tables.GetReviveCost(3), 0);
    tables.reviveCosts = {5, 10, 20};
    for (const auto& [revives, cost] : {std::pair{-1, 5}, {0, 5}, {2, 20}, {9, 20}})
        EXPECT_EQ(tables.GetReviveCost(revives), cost) << revives;
    // Beyond the end these amounts start over instead of staying at the last: 4 claims give 20,
    // the amount at 4 % 3 = 1. A negative count gives the first.
    for (const auto& [claims, amount] : {std::pair{0, 10}, {4, 20}, {-1, 10}})
        EXPECT_EQ(DailyMissionTier::Get({10, 20, 30}, claims), amount) << claims;
}

TEST(MetaTables, ReadsTheNumberAtTheBeginningOfACell)
{
    const DefDatabase database;
    MetaTables tables;
    ContentFaults faults;
    // A leading zero doesn't make a number octal, so 010 is 10. What follows the number is
    // ignored, while a negative number or a plain word counts as 0.
    tables.ReadMeta("REVIVE\n\r\n\r\n5\n010\n12 gems\n7.0\n-3\nfree\n", faults);
    EXPECT_EQ(tables.reviveCosts, (std::vector{5, 10, 12, 7, 0, 0}));
}

TEST(MetaTables, ReportsCostsOfUpgradesThatNothingHas)
{
    const DefDatabase database;
    // Four rows lie between the title and the first cost, so the cost of upgrade n is in line n +
    // 5, and the tenth, 1000, is in A15.
    std::string text = "POW_COST,\n,\n,\n,\n,\n";
    for (int upgrade = 1; upgrade <= 10; ++upgrade)
        text += std::to_string(100 * upgrade) + ",\n";
    MetaTables tables;
    ContentFaults faults;
    tables.ReadMeta(text, faults);
    EXPECT_TRUE(std::ranges::any_of(faults, [](const ContentFault& fault)
                                    { return fault.text.View().starts_with("POW_COST, cell A15: \"1000\""); }));
}

TEST(MetaTables, RotatesThreeArcadeGames)
{
    DefDatabase database;
    MetaTables tables;
    ContentFaults faults;
    tables.ReadMeta("ARCADE_GAME_MODES,,,,,\n,,,,,\n,,,,,\n,a,1,5,0,x\n,b,2,5,0,x\n,c,3,5,0,x\n,d,4,5,0,x\n", faults);
    const auto shown = [&](uint64_t hour)
    {
        std::vector<int> modes;
        for (const ArcadeSnapshot::Slot& slot : tables.FindSnapshot(hour * 3600)->slots)
            modes.push_back(slot.mode);
        return modes;
    };
    // Games a to d last 1, 2, 3 and 4 hours and share three slots. After one hour a gives way to
    // d; after two, b ends and a returns, the only game not shown.
    EXPECT_EQ(shown(0), (std::vector{0, 1, 2}));
    EXPECT_EQ(shown(1), (std::vector{3, 1, 2})); // the first one's hour is over
    EXPECT_EQ(shown(2), (std::vector{3, 0, 2}));
    const uint64_t end = tables.arcadeSchedule.back().slots[0].end;
    // The schedule repeats, so 5 seconds past its end is second 5 again, and its last second still
    // has a snapshot.
    EXPECT_EQ(tables.GetScheduleTime(end + 5).time, 5u);
    EXPECT_TRUE(tables.FindSnapshot(end - 1));
}

TEST(MetaTables, DrawsNoMoreKindsOfCardsThanThePlayerMayOwn)
{
    DefDatabase database;
    MetaTables tables;
    ContentFaults faults;
    for (int i = 0; i < 3; ++i)
    {
        const DefRecord& card = KindOf<DefPowerup>.records->FindOrCreate(Guid::Generate());
        tables.powerups.push_back({static_cast<const DefPowerup*>(&card), PowerupRarity::Rare, {}});
    }
    // Below 5 researches the player may own one kind of rare card, from 5 on two. The owner
    // already has the first card, and level -1 means that a card isn't owned.
    tables.maxDifTypeThresholds = {0, 5};
    tables.gachaRarities[size_t(PowerupRarity::Rare)].maxKinds = {1, 2};

    MetaTables::PowerupOwner owner;
    owner.getLevel = [&](const DefPowerup& powerup) { return tables.powerups[0].powerup == &powerup ? 3 : -1; };
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(tables.PickPowerup(owner, PowerupRarity::Rare), &tables.powerups[0]);
    owner.researches = 5;
    // Cards are drawn at random, so it is enough that another one turns up once.
    bool hasNew = false;
    for (int i = 0; i < 50; ++i)
        hasNew |= tables.PickPowerup(owner, PowerupRarity::Rare) != &tables.powerups[0];
    EXPECT_TRUE(hasNew);
    EXPECT_EQ(tables.PickPowerup(owner, PowerupRarity::Epic), nullptr);
}
