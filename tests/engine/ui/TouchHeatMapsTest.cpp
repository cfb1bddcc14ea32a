/*
 * Records where fingers rest on the screen, saves the result and paints it as an overlay. The
 * fixture mounts a temporary folder for the saved file, and Restart builds the interface anew with
 * two heat maps, so a test can see what was really read back. Cells hold seconds, and six frames
 * add 0.1.
 */
#include "engine/ui/input/TouchHeatMaps.h"

#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/input/HeatMapOverlay.h"
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/TestFolder.h"

#include <numeric>

namespace Tavrel
{
class HeatMaps : public InterfaceFixture
{
protected:
    HeatMaps()
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "").c_str(), false), "heat maps", 200);
        Restart();
    }
    ~HeatMaps() override { FileSystem::GetInstance().Unmount("heat maps"); }

    // Replaces the whole interface. Pointers to heat maps from before must not be used afterwards,
    // so look them up again.
    void Restart()
    {
        VelloUIProjectConfiguration project = manager.GetProjectInfo();
        project.heatMapsEnabled = true;
        project.heatMaps = {{"menu", 0, 300, true}, {"game", 100, 20, false}};
        project.saveFilePath = "touches.heat";
        interface.emplace(project, "~base");
    }

    void Run(const char* function, std::vector<DefaultId> arguments = {})
    {
        manager.ExecuteCallback(*manager.GetRoot(), EventCommandId(function), arguments);
    }

    // The sum over all cells, so it doesn't matter where the finger was.
    float GetSeconds(const char* name) const
    {
        const std::vector<float>& cells = manager.GetHeatMaps()->Find(name)->cells;
        return std::accumulate(cells.begin(), cells.end(), 0.0f);
    }

    TestFolder folder;
};

TEST_F(HeatMaps, RecordFingersAndAreSaved)
{
    const TouchHeatMap* menu = manager.GetHeatMaps()->Find("menu");
    EXPECT_EQ(menu->width, 128u);
    EXPECT_EQ(menu->height, 256u);

    Press({400, 300});
    RunFrames(6);
    // The press is in the middle of the screen, which is row 128, column 64 of the 128 x 256
    // cells.
    EXPECT_NEAR(menu->cells[128 * 128 + 64], 0.1f, 0.001f);
    Move({5000, -20}); // beyond the screen
    RunFrames(6);
    // Time beyond the edge still counts: 0.1 + 0.1.
    EXPECT_NEAR(GetSeconds("menu"), 0.2f, 0.001f);

    Run("SetCurrentTouchHeatMap", {DefaultId("game")});
    RunFrames(6);
    Run("SetCurrentTouchHeatMap", {DefaultId("")});
    RunFrames(6);
    Run("SaveHeatMaps");

    Restart();
    EXPECT_NEAR(GetSeconds("menu"), 0.2f, 0.001f);
    EXPECT_NEAR(GetSeconds("game"), 0.1f, 0.001f);
    EXPECT_EQ(manager.GetHeatMaps()->GetCurrent(), manager.GetHeatMaps()->Find("menu"));
}

TEST(HeatMapOverlay, PaintsTheHottestPlaceWhiteWithAGlowInItsRowAndColumn)
{
    constexpr uint32_t Side = 32;
    TouchHeatMap map{Side, Side, std::vector<float>(Side * Side, 1.0f)};
    // Paints again on each call, so it shows changes made to the map in between.
    const auto at = [&](uint32_t column, uint32_t row)
    {
        const std::vector<std::byte> pixels = HeatMapOverlay::Paint(map);
        const std::byte* pixel = &pixels[(row * Side + column) * 4];
        return std::pair(int(pixel[0]), int(pixel[3])); // red and alpha
    };
    EXPECT_EQ(at(10, 10), std::pair(0, 127)); // the same everywhere
    map.cells[10 * Side + 10] = 3;
    EXPECT_EQ(at(10, 10), std::pair(255, 255));
    // The glow fades with distance: 2 cells away it is brighter than 6 away, and at 9 nothing is
    // left.
    EXPECT_GT(at(12, 10).first, at(16, 10).first);
    EXPECT_GT(at(10, 4).first, 0);
    EXPECT_EQ(at(10, 19), std::pair(0, 127));
}

TEST_F(HeatMaps, StayAsTheyAreWhenTheFileIsDamaged)
{
    Press({400, 300});
    RunFrames(6);
    Run("SaveHeatMaps");
    FileBytes bytes = *FileSystem::GetInstance().Load("touches.heat");
    // Half a file must be refused as a whole, without touching the 0.1 seconds already in memory.
    bytes.resize(bytes.size() / 2);
    FileSystem::GetInstance().Save("touches.heat", bytes, FileSystem::AnyRoot);
    EXPECT_FALSE(manager.GetHeatMaps()->Load("touches.heat"));
    EXPECT_NEAR(GetSeconds("menu"), 0.1f, 0.001f);
}
}
