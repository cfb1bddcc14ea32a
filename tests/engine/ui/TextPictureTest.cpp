/*
 * Draws texts into a picture and judges them by counting bright pixels, so no stored reference
 * image is needed. SetUp draws the gallery once and copies the picture into pixels, which the
 * first three tests only read. The last two remove the gallery, show a single word and replace
 * pixels after each change. Coordinates in the gallery tests are those of its layout and have to
 * change with it.
 */
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/text/FontSystem.h"
#include "tests/engine/ui/InterfacePicture.h"

namespace Tavrel
{
class TextPicture : public InterfacePicture
{
protected:
    // Mounted before SetUp runs, because the fonts named there are looked up under this folder.
    TextPicture() { FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "fonts", 0); }
    ~TextPicture() override { FileSystem::GetInstance().Unmount("fonts"); }

    void SetUp() override
    {
        // The base class has to be set up first, and the fonts have to be registered before the
        // gallery is drawn and read back.
        InterfacePicture::SetUp();
        FontSystem& fonts = FontSystem::GetInstance();
        fonts.GetFamily({}).defaultFont = "fonts/dosis.otf";
        fonts.AddFallbackFont("fonts/dosis.otf", "fonts/comfortaa.ttf");

        ShowGallery("textgallery");
        Draw();
        pixels = picture->ReadPixels();
    }

    // Rows are 800 pixels wide with four bytes a pixel: x = 2, y = 1 reads byte (800 + 2) * 4 + 1
    // = 3209. Nothing checks the range, so callers must stay inside the picture.
    int Brightness(int x, int y) const { return int(pixels[size_t(y * 800 + x) * 4 + 1]); } // uses the green channel

    // The number of bright pixels in a rectangle
    int CountBright(const IntRectangle& area) const
    {
        // Half-lit edges of letters mostly stay below this. Right and bottom are exclusive, so
        // neighbouring areas share no pixel.
        constexpr int OfLetters = 200;
        int count = 0;
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x)
                count += Brightness(x, y) > OfLetters;
        return count;
    }

    std::vector<std::byte> pixels;
};

TEST_F(TextPicture, StandsWhereItsAlignmentSays)
{
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
        {
            // The box has 84 x 44 pixels; its text covers less than a third of the width and height.
            const int left = 10 + 88 * column;
            const int top = 10 + 48 * row;
            int seen[3][3];
            // Splits the box into thirds of 28 x 14 pixels. For row 2, column 1 the box starts at
            // 98, 106, and the third that must hold the letters covers x 126 to 153 and y 135 to
            // 147.
            for (int y = 0; y < 3; ++y)
                for (int x = 0; x < 3; ++x)
                    seen[y][x] =
                        CountBright({left + 28 * x, top + 14 * y + (y == 2), left + 28 * x + 28, top + 14 * y + 14});
            for (int x = 0; x < 3; ++x)
                EXPECT_EQ(seen[row][x] > 20, x == column) << row << ", " << column << ": " << seen[row][x];
        }
}

TEST_F(TextPicture, IsCutOffWhereItsWindowEnds)
{
    // Without the second check, a text that is missing or stands too low would pass as cut off.
    EXPECT_EQ(CountBright({330, 280, 530, 300}), 0);
    EXPECT_GT(CountBright({330, 300, 530, 305}), 50); // the letters reach the edge
    EXPECT_EQ(CountBright({330, 391, 530, 405}), 0);
}

TEST_F(TextPicture, LooksTheSameThroughATarget)
{
    // The same text stands 50 pixels lower, and one of the two goes through a target. Rounding may
    // change a pixel by up to 4. The count at the end rules out that two empty areas are compared.
    int worst = 0;
    for (int y = 300; y < 344; ++y)
        for (int x = 550; x < 790; ++x)
            worst = std::max(worst, std::abs(Brightness(x, y) - Brightness(x, y + 50)));
    EXPECT_LE(worst, 4);
    EXPECT_GT(CountBright({550, 300, 790, 344}), 500);
}

TEST_F(TextPicture, ShowsLettersThatComeBackIntoView)
{
    // The gallery would add its own bright pixels to the counted area.
    manager.RemoveScreenByName("textgallery");
    ComponentScreen& screen =
        ShowContents("<component type='ComponentText' Id='word'><property name='text' value='W i'/>"
                     "<property name='fontSize' value='60'/><property name='width' value='200'/>"
                     "<property name='clipsChildren' value='false'/></component>");
    auto& word = *screen.FindComponent<ComponentText>("word");
    const auto countAt = [&](float x)
    {
        word.position = Vector3{x, 20, 0};
        RunFrames();
        Draw();
        pixels = picture->ReadPixels();
        return CountBright({0, 0, 400, 200});
    };
    // The first count is the measure for the last one, which must match exactly after the W has
    // been out of view.
    const int whole = countAt(20);
    EXPECT_LT(countAt(-100), whole); // the first letter has gone
    EXPECT_EQ(countAt(20), whole);
}

TEST_F(TextPicture, EffectsFadeWithTheLetters)
{
    manager.RemoveScreenByName("textgallery");
    ComponentScreen& screen =
        ShowContents("<component type='ComponentText' Id='word'><property name='text' value='Wide'/>"
                     "<property name='fontSize' value='60'/><property name='width' value='200'/>"
                     "<property name='useGradient' value='true'/><property name='strokeSize' value='4'/></component>");
    const auto count = [&]
    {
        RunFrames();
        Draw();
        pixels = picture->ReadPixels();
        return CountBright({0, 0, 400, 200});
    };
    EXPECT_GT(count(), 500);
    auto& word = *screen.FindComponent<ComponentText>("word");
    // Only the colours change, the stroke keeps its size of 4. Still, not one bright pixel may
    // remain.
    word.insideColour = word.outsideColour = Colour::FromBytes(255, 255, 255, 0);
    EXPECT_EQ(count(), 0);
}
}
