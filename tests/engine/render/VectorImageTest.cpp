/*
 * Rasterises SVG text and compares the result with known pixels or with the picture that
 * rsvg-convert draws. Parse turns text into an image, Rasterise makes its pixels, and GetPixel or
 * ComparePictures judges them. The comparison needs an outside program and is skipped without it,
 * while the table of small drawings runs everywhere.
 */
#include "engine/render/VectorImage.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Format.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/decoders/ImageDecoders.h"
#include "engine/render/svg/SvgParser.h"
#include "tests/support/PictureDifference.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>

using namespace Tavrel;

namespace
{
namespace fs = std::filesystem;

// A file that can't be opened gives no bytes rather than an error.
FileBytes ReadFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

// Gives null when the parser refuses the text, so callers have to check before they rasterise.
SmartPtr<VectorImage> Parse(std::string_view text)
{
    std::unique_ptr<SvgDocument> document = ParseSvgText(text);
    return document ? MakeSmart<VectorImage>(std::move(document)) : nullptr;
}

uint32_t GetPixel(const TextureImage& image, int x, int y) // 0xAARRGGBB
{
    // Takes four bytes for each pixel and no gaps between rows. On a little-endian machine the
    // order 0xAARRGGBB means that blue comes first in memory, then green, red and alpha.
    uint32_t pixel;
    std::memcpy(&pixel, &image.GetImage(0, 0)[size_t(y * image.descriptor.width + x) * 4], 4);
    return pixel;
}

// The same file drawn by another renderer, as red, green, blue and alpha
std::unique_ptr<AllocatedTextureImage> DrawElsewhere(const fs::path& drawing, int width, int height)
{
    // The process id keeps test runs at the same time from overwriting each other's picture.
    const fs::path picture = fs::temp_directory_path() / Format("quillmere-{0}.png", getpid()).CString();
    const AsciiString command = Format("rsvg-convert -w {0} -h {1} '{2}' -o '{3}' 2>/dev/null", width, height,
                                       drawing.string(), picture.string());
    // The status isn't zero when the program is absent or fails, and the function then returns
    // null. Removing the picture is fine in both cases, as a file that doesn't exist is no error
    // there.
    const bool isDrawn = std::system(command.CString()) == 0;
    const std::unique_ptr<TextureImage> image = isDrawn ? DecodeImage(ReadFile(picture)) : nullptr;
    fs::remove(picture);
    auto copy = image ? std::make_unique<AllocatedTextureImage>(PixelFormatRgba8, width, height) : nullptr;
    if (copy)
        std::ranges::copy(image->GetImage(0, 0), copy->GetPixels().begin());
    return copy;
}
}

TEST(VectorImage, DrawsAllKindsOfElements)
{
    constexpr uint32_t Red = 0xFFFF0000;
    constexpr uint32_t Blue = 0xFF0000FF;
    const struct
    {
        const char* what;
        // Goes into a view box of 10 by 10 that is drawn at 10 by 10 pixels, so one unit is one
        // pixel. In the first case the scale makes the square 4 wide and the move then puts it at
        // x from 4 to 7, which includes 7. The other way round it would begin at 8. In the arc's
        // path, 018 is read as the flags 0 and 1 followed by the number 8.
        const char* body;
        int x;
        int y;
        // Colours are multiplied by their alpha: red at half opacity is 0x7F7F0000, not
        // 0x7FFF0000. A value of 0 means that nothing was drawn at that point.
        uint32_t expected;
    } cases[] = {
        {"items of a transform apply from the right",
         "<rect width='2' height='2' fill='#f00' transform='translate(4,0) scale(2)'/>", 7, 3, Red},
        {"a group's parts inherit its fill", "<g fill='red'><rect width='9' height='9'/></g>", 5, 5, Red},
        {"a shape's style beats its attributes", "<rect width='9' height='9' fill='blue' style='fill:red'/>", 5, 5,
         Red},
        {"a use may come before its target",
         "<use xlink:href='#a' x='5'/><defs><rect id='a' width='3' height='9' fill='#f00'/></defs>", 6, 5, Red},
        {"definitions aren't drawn", "<defs><rect id='a' width='9' height='9'/></defs>", 5, 5, 0},
        {"a use of itself draws nothing",
         "<g id='a'><use xlink:href='#a'/><rect width='9' height='9' fill='#f00'/></g>", 5, 5, Red},
        {"even-odd leaves holes", "<path fill-rule='evenodd' d='M0,0L10,0L10,10L0,10ZM2,2L8,2L8,8L2,8Z'/>", 5, 5, 0},
        {"relative commands count from the last point", "<path fill='#f00' d='m2 2h6v6h-6z'/>", 7, 7, Red},
        {"further points of a move are lines", "<path fill='#f00' d='m2 2 6 0 0 6 -6 0z'/>", 7, 7, Red},
        {"after closing, they count from the start again", "<path fill='#f00' d='m0 0v2h2zm5 5h4v4h-4z'/>", 8, 8, Red},
        {"an arc's flags need no space", "<path fill='#f00' d='M1 6a4 4 0 018 0z'/>", 5, 4, Red},
        {"one radius rounds a corner in both directions", "<rect width='10' height='10' rx='5' fill='#f00'/>", 0, 0, 0},
        {"a stop's opacity may come before its colour",
         "<linearGradient id='g'><stop stop-opacity='0' stop-color='red'/><stop offset='1' stop-opacity='0' "
         "stop-color='red'/></linearGradient><rect width='10' height='10' fill='url(#g)'/>",
         5, 5, 0},
        {"an opacity of the fill", "<rect width='9' height='9' fill='#f00' fill-opacity='0.5'/>", 5, 5, 0x7F7F0000},
        {"gradients stay within their ends",
         "<linearGradient id='g' x1='40%' x2='60%'><stop offset='0' stop-color='red'/><stop offset='1' "
         "stop-color='blue'/></linearGradient><rect width='10' height='10' fill='url(#g)'/>",
         9, 5, Blue},
        {"gradients take stops from others",
         "<radialGradient id='g' xlink:href='#h'/><linearGradient id='h'><stop offset='0' stop-color='red'/><stop "
         "offset='0.9' stop-color='red'/></linearGradient><circle cx='5' cy='5' r='5' fill='url(#g)'/>",
         5, 5, Red},
        {"text is passed by", "<text>A</text><rect width='9' height='9' fill='#f00'/>", 5, 5, Red},
    };
    for (const auto& c : cases)
    {
        // Declares the xlink prefix for the bodies that refer to other elements.
        const std::string text = std::string("<svg xmlns:xlink='x' viewBox='0 0 10 10'>") + c.body + "</svg>";
        const SmartPtr<VectorImage> image = Parse(text);
        ASSERT_TRUE(image) << c.what;
        EXPECT_EQ(GetPixel(*image->Rasterise({.width = 10, .height = 10}), c.x, c.y), c.expected) << c.what;
    }
    // Both another root element and text that breaks off have to give null rather than an empty
    // image.
    EXPECT_FALSE(Parse("<html/>"));
    EXPECT_FALSE(Parse("<svg"));
}

// The content's own drawings, at screen size and four times as large
TEST(VectorImage, LooksTheSameAsInAnotherRenderer)
{
    if (std::system("rsvg-convert --version >/dev/null 2>&1") != 0)
        GTEST_SKIP() << "rsvg-convert isn't installed";
    constexpr size_t Every = 12;

    std::vector<fs::path> drawings;
    for (const char* folder : {"/content/art", "/content/backgrounds"})
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(PROJECT_FOLDER + std::string(folder)))
            if (entry.path().extension() == ".svg")
                drawings.push_back(entry.path());
    // Folders are listed in no particular order. Sorting makes the sample the same in each run as
    // long as the files stay the same: of 30 drawings it takes 0, 12 and 24.
    std::ranges::sort(drawings);
    for (size_t i = 0; i < drawings.size(); i += Every)
        for (const float pixels : {1.0f, 4.0f})
        {
            const SmartPtr<VectorImage> image = Parse(AsText(ReadFile(drawings[i])));
            ASSERT_TRUE(image) << drawings[i];
            // Both renderers get the same rounded size, because the comparison goes pixel by
            // pixel. A drawing 10.4 units wide becomes 10 pixels at the first scale and 42 at the
            // second.
            const int width = int(std::lround(image->GetBounds().Width() * pixels));
            const int height = int(std::lround(image->GetBounds().Height() * pixels));
            // Rasterised pixels have blue first, while the other picture has red first, so ours
            // are converted before they are compared.
            const std::unique_ptr<AllocatedTextureImage> ours = ConvertTextureImage(
                *image->Rasterise({.width = uint32_t(width), .height = uint32_t(height)}), PixelFormatRgba8);
            const std::unique_ptr<AllocatedTextureImage> other = DrawElsewhere(drawings[i], width, height);
            ASSERT_TRUE(ours && other) << drawings[i];
            const PictureDifference difference = ComparePictures(ours->GetPixels(), other->GetPixels(), width);
            // Edges may be smoothed a little differently, so the pictures needn't be equal. The
            // mean notices a difference all over, and the worst value one in a small place that
            // the mean would hide.
            EXPECT_LT(difference.mean, 3) << drawings[i] << " at " << pixels;
            EXPECT_LT(difference.worst, 24) << drawings[i] << " at " << pixels;
        }
}
