/*
 * Calls the compiler's classes in this process, with only those steps that turn drawings into
 * pictures. One test loads the results back through the game's own file system and atlas, and
 * compares sizes and pixels with the drawings. The other gives the compiler drawings with many
 * faults and compares the complete list of errors. Both write their sources to "in" and let the
 * compiler fill "out".
 */
#include "engine/core/FileRoots.h"
#include "engine/render/TextureAtlas.h"
#include "tools/compiler/Compiler.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using namespace Tavrel;

namespace
{
namespace fs = std::filesystem;

void Write(const fs::path& file, const char* text)
{
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
}
}

TEST(PictureStep, TurnsDrawingsIntoAtlasesAndScenery)
{
    const fs::path folder = fs::temp_directory_path() / ("quillmere-pictures-" + std::to_string(getpid()));
    // Has no width or height, so each unit of the view box becomes four pixels: 10 by 5 units give
    // 40 by 20. The half transparent red is for the pixel check below.
    Write(folder / "in/art/atlas_ui/coin.svg",
          "<svg viewBox='0 0 10 5'><rect width='10' height='5' fill='#f00' fill-opacity='.5'/></svg>");
    // Here the width and height count and not the view box: 8 by 8 gives 32 by 32 pixels, although
    // the box has 90 units.
    Write(folder / "in/art/atlas_ui/gem.svg", "<svg viewBox='0 0 90 90' width='8' height='8'><circle r='9'/></svg>");
    Write(folder / "in/backgrounds/hall_1.svg",
          "<svg viewBox='0 0 100 50'><rect y='25' width='100' height='25'/></svg>");
    ContentCompiler::Compiler compiler(folder / "in", folder / "out");
    std::vector<ContentCompiler::Step> steps = ContentCompiler::GetSteps();
    // Leaves the two steps whose results are checked, so faults that other steps find can't make
    // the run fail.
    std::erase_if(steps, [](const ContentCompiler::Step& step)
                  { return step.name != "atlases" && step.name != "backgrounds"; });
    // The message after the check is only built if it fails, so front() isn't called on an empty
    // list of errors.
    ASSERT_TRUE(compiler.Run(steps)) << compiler.GetErrors().front();

    // The file system is shared by the whole process, so the folder has to be taken out again at
    // the end of the test.
    FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "out").c_str(), true), "pictures", 5);
    const auto atlas = MakeSmart<TextureAtlas>(0, 0, 0, TextureAtlas::Format::Rgba8);
    ASSERT_TRUE(atlas->LoadFromFile("art/atlas_ui.atlas"));
    const AtlasNode* coin = atlas->FindByName("coin.tex");
    const AtlasNode* gem = atlas->FindByName("gem.tex");
    ASSERT_TRUE(coin && gem);
    EXPECT_EQ(std::pair(coin->width, coin->height), std::pair(40u, 20u)) << "four pixels a unit";
    EXPECT_EQ(std::pair(gem->width, gem->height), std::pair(32u, 32u)) << "as large as it says";
    const std::unique_ptr<TextureImage> page = atlas->CopyPage(0);
    // u0 and v0 are fractions of the page, so they are multiplied by its size to get pixels. One
    // more pixel leads from the corner into the coin.
    const auto x = size_t(coin->u0 * float(page->descriptor.width) + 1);
    const auto y = size_t(coin->v0 * float(page->descriptor.height) + 1);
    // Rows follow each other without gaps, with four bytes for each pixel; the fourth is alpha.
    const std::byte* pixel = &page->GetImage(0, 0)[(y * page->descriptor.width + x) * 4];
    // Half of 255 is 127.5, so 127 and 128 are both fine.
    EXPECT_NEAR(int(pixel[3]), 128, 1);
    // Pure red times its alpha is the alpha itself. Without the multiplication, the first byte
    // would be 255.
    EXPECT_EQ(pixel[0], pixel[3]) << "colours are multiplied by their alpha";

    // Half of the picture is opaque, the rest is transparent.
    const std::optional<FileBytes> mesh = FileSystem::GetInstance().Load("backgrounds/hall_1.msh");
    ASSERT_TRUE(mesh);
    BinaryReader reader(*mesh);
    // The mesh starts with the size of the picture in pixels: 100 by 50 units times four.
    EXPECT_EQ(reader.ReadS32(), 400);
    EXPECT_EQ(reader.ReadS32(), 200);
    int lowest = 0;
    // Looks at the second coordinate of each corner. It grows downwards, so the rectangle from 25
    // to 50 units must reach 200.
    for (uint32_t corners = reader.ReadU32(); corners > 0; --corners)
    {
        reader.Skip(4);
        lowest = std::max(lowest, reader.ReadS32());
    }
    EXPECT_EQ(lowest, 200);
    FileSystem::GetInstance().Unmount("pictures");
    fs::remove_all(folder);
}

// Checks that each thing the game can't draw is told, and that similar things it can draw aren't.
TEST(PictureStep, TellsWhatTheGameDoesNotDraw)
{
    const fs::path folder = fs::temp_directory_path() / ("quillmere-undrawn-" + std::to_string(getpid()));
    Write(folder / "in/art/wrong.svg", R"(<svg viewBox='0 0 9 9'>
        <path d='M0 0S1 1 2 2'/>
        <g opacity='.5'/>
        <line transform='rotate(9 4 4)'/>
        <line transform='skewX(9)'/>
        <line style='fill: red; stroke-dasharray: 2 1'/>
        <defs>
            <pattern id='a'/>
        </defs>
        <circel r='2'/>
        <rect widht='2' height='2' fill='rde'/>
        <title>a drawing</title>
        <use xlink:href='#b'/>
        <use xlink:href='#a'/>
        <g style='display:none'/>
        <path d='M0 0c1 1 2 2 3 3z' fill='Red' transform='rotate(9) scale(2)' style='opacity:1;display:inline'/>
        <path d='M0 0h1v1z' clip-rule='evenodd' style='fill: red;
            '/>
    </svg>)");
    // A width and a height aren't enough; a drawing needs a view box.
    Write(folder / "in/art/unsized.svg", "<svg width='9' height='9'><circle r='2'/></svg>");
    ContentCompiler::Compiler compiler(folder / "in", folder / "out");
    std::vector<ContentCompiler::Step> steps = ContentCompiler::GetSteps();
    std::erase_if(steps, [](const ContentCompiler::Step& step) { return step.name != "pictures"; });
    EXPECT_FALSE(compiler.Run(steps));
    const std::string file = (folder / "in/art/wrong.svg").string();
    EXPECT_EQ(compiler.GetErrors(), (std::vector<std::string>{
                                        (folder / "in/art/unsized.svg").string() + ": no SVG drawing with a view box",
                                        file + ":2: the game doesn't draw <path> with d=\"M0 0S1 1 2 2\"",
                                        file + ":3: the game doesn't draw <g> with opacity=\".5\"",
                                        file + ":4: the game doesn't draw <line> with transform=\"rotate(9 4 4)\"",
                                        file + ":5: the game doesn't draw <line> with transform=\"skewX(9)\"",
                                        file + ":6: the game doesn't draw <line> with stroke-dasharray=\"2 1\"",
                                        file + ":8: the game doesn't draw <pattern>",
                                        file + ":10: the game doesn't draw <circel>",
                                        file + ":11: this <rect> has no \"width\"",
                                        file + ":11: the game doesn't draw <rect> with widht=\"2\"",
                                        file + ":11: the game doesn't draw <rect> with fill=\"rde\"",
                                        file + ":13: there is no id for xlink:href=\"#b\"",
                                        file + ":15: the game doesn't draw <g> with display=\"none\"",
                                    }));
    fs::remove_all(folder);
}
