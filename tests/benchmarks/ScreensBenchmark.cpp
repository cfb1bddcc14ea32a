/*
 * Measures how long it takes to read a large screen's file, to open the screen and to close it.
 * Each benchmark makes its BoxScreen before the loop, so that building the input isn't timed.
 * Opening and closing report their own time: the thread seconds around the manager's call plus the
 * frameSeconds of the one frame that follows.
 */
#include "engine/ui/files/ComponentInstantiationDefinition.h"
#include "tests/benchmarks/BoxScreen.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

// Opening and closing a screen with 1,000 boxes and 334 texts
namespace Tavrel
{
namespace
{
constexpr double BoxCount = 1000;

// Counts only what malloc has handed out and not got back, so the difference of two calls is the
// growth between them.
double HeapBytes() { return double(mallinfo2().uordblks); }

void ReadScreenFile(benchmark::State& state)
{
    const BoxScreen interface;
    for (auto _ : state)
        benchmark::DoNotOptimize(ComponentInstantiationDefinition::ReadScreen(interface.GetFile(), "boxes"));
}

// From loading the file to the first picture
void OpenScreen(benchmark::State& state)
{
    BoxScreen interface;
    interface.Show(); // so that glyphs and definitions are cached
    interface.Close();
    for (auto _ : state)
    {
        const double before = HeapBytes();
        const double start = BoxScreen::ThreadSeconds();
        interface.manager->LoadAndShowScreen("boxes");
        const double loading = BoxScreen::ThreadSeconds() - start;
        interface.RunFrame();
        // Reading the heap and closing the screen stay outside the reported time.
        state.SetIterationTime(loading + interface.frameSeconds);
        state.counters["bytes/box"] = (HeapBytes() - before) / BoxCount;
        interface.Close();
    }
}

void CloseScreen(benchmark::State& state)
{
    BoxScreen interface;
    for (auto _ : state)
    {
        // Opening isn't timed here, but each round needs an open screen to remove.
        interface.Show();
        const double start = BoxScreen::ThreadSeconds();
        interface.manager->RemoveScreenByName("boxes");
        const double removing = BoxScreen::ThreadSeconds() - start;
        interface.RunFrame();
        state.SetIterationTime(removing + interface.frameSeconds);
    }
}

BENCHMARK(ReadScreenFile)->Unit(benchmark::kMicrosecond);
BENCHMARK(OpenScreen)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(100);
BENCHMARK(CloseScreen)->Unit(benchmark::kMicrosecond)->UseManualTime()->Iterations(100);
}
}
