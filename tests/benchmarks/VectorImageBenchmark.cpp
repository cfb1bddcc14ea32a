/*
 * Measures reading an SVG text and turning the result into pixels, each on its own. Both
 * benchmarks use the same drawing, which MakeDrawing builds from a fixed seed before the loop
 * starts. The rasterising benchmark also parses before its loop, so neither cost gets into the
 * other's figure.
 */
#include "engine/core/Format.h"
#include "engine/render/VectorImage.h"
#include "engine/render/svg/SvgParser.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>

using namespace Tavrel;

namespace
{
constexpr int Size = 512;

// 50 closed paths of six curves each: every fifth has a gradient, every second a stroke.
std::string MakeDrawing()
{
    uint32_t state = 1;
    const auto random = [&state](float from, float to)
    {
        state = state * 1664525 + 1013904223;
        return from + (to - from) * float(state >> 8) / float(1 << 24);
    };
    AsciiString svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 512 512\">";
    for (int i = 0; i < 50; ++i)
    {
        // The gradient is written before the path that refers to it by the same number: g0, g5 and
        // so on up to g45.
        if (i % 5 == 0)
            FormatPlaceholders(svg,
                               "<linearGradient id=\"g{0}\"><stop offset=\"0\" stop-color=\"#f40\"/>"
                               "<stop offset=\"1\" stop-color=\"#04f\"/></linearGradient>",
                               i);
        const float x = random(0, Size);
        const float y = random(0, Size);
        // Adds a corner at a random distance from the centre. 18 steps of a ninth of pi are a full
        // turn, so step 18 points the same way as step 0 but mostly at another distance, and the
        // closing "Z" joins the two.
        const auto point = [&](float step)
        {
            const float radius = random(20, 80);
            const float angle = step * std::numbers::pi_v<float> / 9;
            FormatPlaceholders(svg, "{0:.2},{1:.2} ", x + radius * std::cos(angle), y + radius * std::sin(angle));
        };
        svg += "<path d=\"M";
        point(0);
        for (int curve = 0; curve < 6; ++curve)
        {
            svg += "C";
            // Each cubic curve takes two control points and an end point. Curve 0 uses steps 1 to
            // 3, curve 5 steps 16 to 18.
            for (int corner = 1; corner <= 3; ++corner)
                point(float(curve * 3 + corner));
        }
        svg += "Z\" fill-opacity=\".9\" ";
        if (i % 5 == 0)
            FormatPlaceholders(svg, "fill=\"url(#g{0})\"", i);
        else
            FormatPlaceholders(svg, "fill=\"rgb({0},{1},{2})\"", i * 5, 255 - i * 5, i * 37 % 256);
        // Even numbers get the stroke, so paths 0, 10, 20, 30 and 40 have both a gradient and a
        // stroke.
        svg += i % 2 == 0 ? " stroke=\"#000\" stroke-width=\"2\"/>" : "/>";
    }
    return std::string(svg.View()) + "</svg>";
}
}

static void ParseVectorImage(benchmark::State& state)
{
    const std::string text = MakeDrawing();
    for (auto _ : state)
        benchmark::DoNotOptimize(ParseSvgText(text));
}
BENCHMARK(ParseVectorImage)->Unit(benchmark::kMillisecond);

static void DrawVectorImage(benchmark::State& state)
{
    const auto image = MakeSmart<VectorImage>(ParseSvgText(MakeDrawing()));
    // The viewBox has the same size, so the drawing is rasterised at a scale of 1.
    for (auto _ : state)
        benchmark::DoNotOptimize(image->Rasterise({.width = Size, .height = Size}));
}
BENCHMARK(DrawVectorImage)->Unit(benchmark::kMillisecond);
