/*
 * Measures the three costs of text one by one: laying out 10,000 characters, writing a finished
 * layout into a draw list, and making glyphs. The benchmarks share MakeSettings, which mounts a
 * font from the system's folder and initialises the font system, and they skip themselves if that
 * font isn't found. The text comes from a generator with a fixed seed, so each run lays out the
 * same words.
 */
#include "engine/core/FileRoots.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/text/FontSystem.h"
#include "engine/ui/text/TextBox.h"
#include "tests/benchmarks/Graphics.h"

#include <benchmark/benchmark.h>

using namespace Tavrel;

namespace
{
constexpr size_t Length = 10000;

// The seed is a copy that the lambda advances, so equal seeds give equal texts.
std::string MakeText(uint32_t state)
{
    const auto random = [&state]
    {
        state = state * 1664525 + 1013904223;
        return state >> 24;
    };
    std::string text;
    while (text.size() < Length)
    {
        // Words of 3 to 9 letters.
        for (uint32_t letters = 3 + random() % 7; letters > 0; --letters)
            text += char('a' + random() % 26);
        text += ' ';
    }
    // The last word may go past the limit: from 9,999 characters the text can grow to 10,009. The
    // cut makes the length exact.
    return text.substr(0, Length);
}

TextBoxSettings MakeSettings()
{
    auto files = MakeMemoryRoot();
    // Without the file nothing is added, and the callers find out by testing style.font.
    if (auto font = MakeFolderRoot("/usr/share/fonts/truetype/dejavu", true)->Load("DejaVuSans.ttf"))
        files->Add("dejavusans.ttf", std::move(*font));
    // Has to come before the font system is initialised and asked for the font, which it looks up
    // by the lower-case name given above.
    FileSystem::GetInstance().Mount(std::move(files), "system fonts", 0);
    FontSystem::GetInstance().Initialise({});
    TextBoxSettings settings;
    settings.style.font = FontSystem::GetInstance().GetFont("dejavusans.ttf");
    settings.style.fontSize = 16;
    settings.width = 600;
    return settings;
}
}

// Alternates between two texts.
static void LayOutTenThousandCharacters(benchmark::State& state)
{
    TextBoxSettings settings = MakeSettings();
    const std::string texts[] = {MakeText(1), MakeText(2)};
    if (!settings.style.font)
        return state.SkipWithError("no font");
    SmartPtr<TextBox> shown;
    size_t frame = 0;
    for (auto _ : state)
    {
        // The first round takes texts[1], the next texts[0], so no round lays out the same text as
        // the one before.
        settings.text = texts[++frame % 2];
        shown = MakeSmart<TextBox>(settings);
        benchmark::DoNotOptimize(shown->GetBounds());
    }
    state.counters["lines"] = double(shown->GetLines().size());
}
BENCHMARK(LayOutTenThousandCharacters)->Unit(benchmark::kMillisecond);

static void DrawTenThousandCharacters(benchmark::State& state)
{
    TextBoxSettings settings = MakeSettings();
    settings.text = MakeText(1);
    if (!settings.style.font || !StartGraphics())
        return state.SkipWithError("no font");
    // Laid out once, outside the loop; only Draw and the list are timed.
    const TextBox box(settings);
    DrawList list;
    for (auto _ : state)
    {
        list.Clear();
        box.Draw(list, {});
        benchmark::DoNotOptimize(list.GetVertexCount());
    }
}
BENCHMARK(DrawTenThousandCharacters)->Unit(benchmark::kMillisecond);

// The 95 characters of ASCII, as after the game's start. With the argument 1, each has an outline of two pixels.
static void MakeGlyphs(benchmark::State& state)
{
    const TextBoxSettings settings = MakeSettings();
    if (!settings.style.font || !StartGraphics())
        return state.SkipWithError("no font");
    const GlyphEffect effect = state.range(0) ? GlyphEffect::Stroke(2) : GlyphEffect();
    for (auto _ : state)
    {
        state.PauseTiming();
        // Empties the cache outside the timing, since otherwise only the first round would make
        // glyphs.
        FontSystem::GetInstance().RefreshFontCache();
        state.ResumeTiming();
        // Fetched again after each refresh instead of being kept from the round before.
        SizedFont& font = settings.style.font->AtSize(32);
        for (char32_t letter = ' '; letter < 127; ++letter)
            benchmark::DoNotOptimize(font.GetGlyph(letter, effect));
    }
}
BENCHMARK(MakeGlyphs)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
