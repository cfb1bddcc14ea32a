/*
 * Measures two of the engine's basic types against their counterparts in the standard library:
 * AsciiString and std::string as keys of a map, and the locking of WeakPtr and std::weak_ptr. The
 * data is built before each timed loop, and the objects stay alive throughout it, so no lock comes
 * back empty.
 */
#include "engine/core/AsciiString.h"
#include "engine/core/WeakPtr.h"

#include <benchmark/benchmark.h>

#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

using namespace Tavrel;

namespace
{
// Names like those in the content: they start alike and differ at the end.
template <typename Text>
std::vector<Text> MakeNames()
{
    std::vector<Text> names;
    // The factor scatters the numbers without repeats, since 10007 is prime: 1 gives 7919 and 2
    // gives 15838 - 10007 = 5831. The map thus gets 2,000 separate keys in mixed order.
    for (int i = 0; i < 2000; ++i)
        names.emplace_back(("menu_button_" + std::to_string(i * 7919 % 10007)).c_str());
    return names;
}

template <typename Text>
void LookUpInMap(benchmark::State& state)
{
    const std::vector<Text> names = MakeNames<Text>();
    std::map<Text, int> map;
    for (const Text& name : names)
        map.emplace(name, int(map.size()));
    for (auto _ : state)
        for (const Text& name : names)
            benchmark::DoNotOptimize(map.find(name)->second);
    state.SetItemsProcessed(state.iterations() * int64_t(names.size()));
}
BENCHMARK(LookUpInMap<std::string>);
BENCHMARK(LookUpInMap<AsciiString>);

struct Shared : RefCountedBase
{
    int value = 1;
};

void LockStandardWeakPointer(benchmark::State& state)
{
    std::thread([] {})
        .join(); // without a second thread, the library omits atomic operations; the game has several threads
    const auto object = std::make_shared<int>(1);
    const std::weak_ptr<int> weak = object;
    for (auto _ : state)
        benchmark::DoNotOptimize(*weak.lock());
}
BENCHMARK(LockStandardWeakPointer);

void LockWeakPointer(benchmark::State& state)
{
    const auto object = MakeSmart<Shared>();
    const WeakPtr<Shared> weak = object;
    for (auto _ : state)
        benchmark::DoNotOptimize(weak.Lock()->value);
}
BENCHMARK(LockWeakPointer);
}
