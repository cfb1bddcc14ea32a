/*
 * Starts the application without a window, lets the delegate show the test card for one frame, and
 * compares single pixels of the finished picture with the expected colours.
 */
#include "game/app/TestCard.h"

#include "engine/platform/ios/TavrelAppDelegate.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

using namespace Tavrel;

TEST(TestCard, LooksTheSameInTheWindowAndInATargetWithinATarget)
{
    const TestFolder folder;
    App::Options options;
    options.isOffscreen = true;
    options.frames = 1;
    options.documents = folder / "documents";
    std::string problem;
    const std::unique_ptr<App::Application> application = App::Application::Start(options, problem);
    ASSERT_TRUE(application) << problem;
    TavrelAppDelegate delegate(*application, std::make_unique<TestCard>());
    ASSERT_TRUE(delegate.didFinishLaunching());
    EXPECT_EQ(application->Run(delegate), 0);

    const std::shared_ptr<Gpu::Texture> picture = delegate.viewController().view().Picture();
    ASSERT_TRUE(picture);
    const std::vector<std::byte> pixels = picture->ReadPixels();
    // Joins the first three of a pixel's four bytes into one number: 255, 207 and 127 become
    // 0xFFCF7F. The fourth is left out.
    const auto colourAt = [&](int x, int y)
    {
        const std::byte* pixel = &pixels[size_t(y * picture->Width() + x) * 4];
        return int(pixel[0]) << 16 | int(pixel[1]) << 8 | int(pixel[2]);
    };

    struct Row
    {
        int x, y, colour;
    };
    // The picture holds the card twice, side by side, so each point is also checked half a
    // picture's width further right.
    for (const Row& row : {Row{90, 80, 0xFF0000},   // red at the top left
                           Row{500, 80, 0x00FF00},  // green at the top right
                           Row{90, 470, 0x0000FF},  // blue below
                           Row{150, 140, 0x000000}, // the letter
                           Row{450, 400, 0xFFCF7F}, // half transparent over white
                           Row{20, 20, 0x000000}})
        for (const int x : {row.x, row.x + picture->Width() / 2})
        {
            // The channels are compared one by one, because a blended colour may be off by one
            // through rounding, and in a joined number that could carry into the next channel.
            EXPECT_NEAR(colourAt(x, row.y) >> 16, row.colour >> 16, 1) << x << ", " << row.y;
            EXPECT_NEAR(colourAt(x, row.y) >> 8 & 255, row.colour >> 8 & 255, 1) << x << ", " << row.y;
            EXPECT_NEAR(colourAt(x, row.y) & 255, row.colour & 255, 1) << x << ", " << row.y;
        }
}
