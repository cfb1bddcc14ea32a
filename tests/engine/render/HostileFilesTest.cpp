#include "engine/core/XmlFile.h"
#include "engine/render/VectorImage.h"
#include "engine/render/svg/SvgParser.h"
#include "platform/gpu/Device.h"

#include <gtest/gtest.h>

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

std::string Doubled(int levels) // each group draws the one before twice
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

// Each of these took the program down, or kept it busy for minutes.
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
