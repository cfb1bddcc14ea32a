#include "engine/render/PixelFormat.h"

#include "engine/render/MTLFormatFinder.h"
#include "engine/render/Resampler.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/TextureDescriptorJson.h"

#include <gmock/gmock.h>
#include <json/value.h>

using namespace Tavrel;
using testing::ElementsAreArray;

namespace
{
using Pixels = std::vector<int>;

AllocatedTextureImage MakeImage(const PixelFormat& format, int width, const Pixels& bytes)
{
    AllocatedTextureImage image(format, width, 1);
    std::ranges::transform(bytes, image.GetPixels().begin(), [](int value) { return std::byte(value); });
    return image;
}

Pixels BytesOf(std::span<const std::byte> bytes)
{
    Pixels values;
    for (const std::byte value : bytes)
        values.push_back(int(value));
    return values;
}
}

TEST(PixelFormat, ConvertsBetweenAllLayouts)
{
    constexpr PixelFormat Grey = MakePixelFormat("L8");
    constexpr PixelFormat Words5551 = MakePixelFormat("R5G5B5A1", 2);
    const struct
    {
        const char* what;
        PixelFormat from;
        Pixels source;
        PixelFormat to;
        Pixels expected;
    } cases[] = {
        {"an opaque alpha is added", PixelFormatRgb8, {1, 2, 3}, PixelFormatRgba8, {1, 2, 3, 255}},
        {"red and blue change places", PixelFormatBgra8, {1, 2, 3, 4}, PixelFormatRgba8, {3, 2, 1, 4}},
        {"grey fills all colours", Grey, {77}, PixelFormatRgba8, {77, 77, 77, 255}},
        {"colours become grey by their thirds", PixelFormatRgb8, {200, 100, 0}, Grey, {99}},
        {"full values stay full", PixelFormatRgb565, {0x00, 0xF8}, PixelFormatBgra8, {0, 0, 255, 255}},
        {"small ones are filled up", PixelFormatRgba4, {0x34, 0x12}, PixelFormatRgba8, {31, 47, 63, 79}},
        {"words keep their order", PixelFormatRgba8, {255, 0, 0, 255}, Words5551, {0x01, 0xF8}},
    };
    for (const auto& c : cases)
    {
        const AllocatedTextureImage image = MakeImage(c.from, 1, c.source);
        const std::unique_ptr<TextureImage> converted = ConvertTextureImage(image, c.to);
        ASSERT_TRUE(converted) << c.what;
        EXPECT_THAT(BytesOf(converted->GetImage(0, 0)), ElementsAreArray(c.expected)) << c.what;
    }
    EXPECT_FALSE(ConvertTextureImage(MakeImage(Grey, 1, {1}), Grey)) << "nothing to convert";
}

TEST(PixelFormat, DescribesItself)
{
    TextureDescriptor descriptor;
    descriptor.pixelFormat = MakePixelFormat("R5G6B5", 2);
    descriptor.width = 7;
    Json::Value node;
    WriteTextureDescriptorJson(descriptor, node);
    EXPECT_EQ(node["width"].asInt(), 7);
    EXPECT_EQ(node["PixelFormat"]["Channels"].asString(), "R5G6B5X0");
    EXPECT_EQ(node["PixelFormat"]["Compression"][0].asString(), "Raw");
    EXPECT_EQ(node["PixelFormat"]["EndianGroupCount"].asInt(), 2);
}

TEST(PixelFormat, FindsTheNearestReplacement)
{
    EXPECT_EQ(FormatDistance(MakePixelFormat("L8"), MakePixelFormat("R8G8B8A8")), 8192u);
    const iPhone::MTLFormatFinder& finder = iPhone::MTLFormatFinder::GetInstance();
    EXPECT_EQ(finder.Find(PixelFormatRgb565)->gpuFormat, Gpu::PixelFormat::Rgb565);
    for (const char* channels : {"R8G8B8", "L8A8", "L8"})
        EXPECT_EQ(finder.Find(MakePixelFormat(channels))->gpuFormat, Gpu::PixelFormat::Rgba8) << channels;
    EXPECT_LT(ComparePixelFormats(MakePixelFormat("A8R8G8B8"), PixelFormatBgra8), 0);
    EXPECT_EQ(DescribeChannels(PixelFormatRgb8), "R8G8B8X0");
}

TEST(Resampler, FiltersRowsBothWays)
{
    const struct
    {
        Pixels from;
        Pixels expected;
    } cases[] = {
        {{0, 255}, {0, 127, 255, 255}}, // the last pixel has no neighbour
        {{30, 60, 90}, {40, 80}},       // one and a half pixels each
        {{9, 9}, {9}},
    };
    for (const auto& [from, expected] : cases)
    {
        const AllocatedTextureImage image = MakeImage(PixelFormatA8, int(from.size()), from);
        std::vector<std::byte> result(expected.size());
        Resampler resampler(PixelFormatA8, int(from.size()), 1, int(expected.size()), 1);
        ASSERT_TRUE(resampler.Resample(image.GetImage(0, 0), result));
        EXPECT_THAT(BytesOf(result), ElementsAreArray(expected));
    }
}
