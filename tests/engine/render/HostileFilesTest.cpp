#include "engine/core/BinaryWriter.h"
#include "engine/core/XmlFile.h"
#include "engine/core/language/LanguageData.h"
#include "engine/render/VectorImage.h"
#include "engine/render/svg/SvgParser.h"
#include "platform/gpu/Device.h"

#include <gtest/gtest.h>
#include <tinyxml.h>

#include <chrono>

using namespace Tavrel;

namespace
{
std::string Repeat(std::string_view text, int count)
{
    std::string repeated;
    for (int i = 0; i < count; ++i)
        repeated += text;
    return repeated;
}

std::string Doubled(int levels) // each group draws the previous one twice
{
    std::string text = "<svg xmlns:xlink='x' viewBox='0 0 9 9'><g id='g0'><rect width='1' height='1'/></g>";
    for (int i = 1; i <= levels; ++i)
    {
        const std::string use = "<use xlink:href='#g" + std::to_string(i - 1) + "'/>";
        text += "<g id='g" + std::to_string(i) + "'>" + use + use + "</g>";
    }
    return text + "</svg>";
}
}

// Each of these files used to crash the program, or keep it busy for minutes.
TEST(HostileFiles, DrawingsEndSoon)
{
    const std::string drawings[] = {"<svg>" + Repeat("<g>", 60000),
                                    "<!\"><svg>" + Repeat("<g>", 60000),
                                    "<svg><![CDATA[ \" ]]>" + Repeat("<a>", 60000),
                                    "<svg a=\"\xF0",
                                    "<svg>\xF0",
                                    "<svg viewBox='0 0 9 9'><path d='M0,0C1,1 1e20,1e20 1e20,3'/></svg>",
                                    Doubled(40)};
    const auto start = std::chrono::steady_clock::now();
    for (const std::string& drawing : drawings)
        if (std::unique_ptr<SvgDocument> document = ParseSvgText(drawing))
            VectorImage(std::move(document)).Rasterise({16, 16});
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST(HostileFiles, ShadersAreRefused)
{
    std::string macros = "#define a0 x x x x\n";
    for (int i = 1; i < 20; ++i)
        macros += "#define a" + std::to_string(i) + Repeat(" a" + std::to_string(i - 1), 4) + "\n";
    const std::shared_ptr<Gpu::Device> device = Gpu::Device::CreateRecording();
    for (const std::string& source : {std::string("#if (-9223372036854775807 - 1) / -1\n#endif\nx"), macros + "a19",
                                      std::string("constant int a = {;\nfragment float4 f() { return 0; }")})
    {
        std::string messages;
        device->NewLibrary(source, "hostile.metal", messages);
    }
}

// Parts of these files refer to others again and again, so that kilobytes turned into minutes or gigabytes.
TEST(HostileFiles, NothingGrowsOutOfSmallFiles)
{
    const auto start = std::chrono::steady_clock::now();
    const auto words = [](BinaryWriter& writer, int count, std::initializer_list<int> each)
    {
        writer.WriteU16(uint16_t(count));
        for (int i = 0; i < count; ++i)
            for (const int word : each)
                writer.WriteU16(uint16_t(word < 0 ? i : word));
    };
    BinaryWriter registry;
    registry.WriteU32(0x01020304);
    registry.WriteU32(0);
    registry.WriteU32(0);
    words(registry, 3000, {0, 0, 3000});
    words(registry, 3000, {0, 3000});
    words(registry, 3000, {0, 0, 3000});
    words(registry, 3000, {0});
    words(registry, 0, {});
    LanguageRegistry().Attach(registry.GetBytes());

    for (const int regions : {4, 20000})
    {
        BinaryWriter world;
        world.WriteU32(0x01020304);
        world.WriteU16(1);
        world.WriteU16(0);
        words(world, 0, {});
        words(world, regions, {-1, 0, regions}); // each contains all others
        words(world, regions, {-1});
        RegionTable table;
        table.Attach(world.GetBytes());
        EXPECT_FALSE(table.RegionsMatch("1", "30000"));
    }

    BinaryWriter xml;
    xml.WriteBytes(std::as_bytes(std::span("bxml", 4)));
    xml.WriteU16(1);
    xml.WriteU16(10);
    const std::string longText(300'000, 'a');
    xml.WriteU32(uint32_t(longText.size() + 1));
    xml.WriteBytes(std::as_bytes(std::span(longText.c_str(), longText.size() + 1)));
    constexpr int Comments = 20000;
    xml.WriteU32(Comments);
    for (int i = 0; i < Comments; ++i)
    {
        xml.WriteU8(2);
        xml.WriteU32(0);
    }
    TiXmlDocument document;
    EXPECT_FALSE(XmlFile::Parse(xml.GetBytes(), "hostile.xml", document));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}
