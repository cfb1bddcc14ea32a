// 5,000 living particles per frame: each is moved, rotated and written as four vertices. Nothing is sent to the GPU.
#include "platform/particles/Emitter.h"

#include <benchmark/benchmark.h>

namespace
{
constexpr std::string_view Fountain = R"(
emitter fountain 1 loops
spray drop
    rate      5000
    life      1
    from      disc 10
    speed     80 to 200
    direction -90 spread 30
    gravity   200
    drag      1
    spin      -180 to 180
    size      0: 0, 0.2: 1, 1: 0.5
    colour    0: fff6d8, 1: f5306f
    alpha     0.8: 1, 1: 0
)";

void FiveThousandParticles(benchmark::State& state)
{
    std::string error;
    std::vector<Particles::EmitterData> data = Particles::ReadEmitters(Fountain, error).value();
    Particles::Emitter emitter(data.front(), 1);
    // 5,000 drops a second that live one second each make 5,000 at a time. Two seconds pass before
    // the measurement, so that births and deaths already balance.
    emitter.Update(2);
    // Four vertices for each particle up to the maximum, allocated once outside the loop.
    std::vector<Particles::Vertex> vertices(4 * Particles::MaxParticles);
    for (auto _ : state)
    {
        emitter.Update(1 / 60.0f);
        // The result is dropped; the call is there so that its cost counts.
        emitter.GetBounds();
        emitter.WriteVertices(vertices);
        benchmark::DoNotOptimize(vertices.data());
    }
    state.counters["particles"] = emitter.GetParticleCount();
}
BENCHMARK(FiveThousandParticles)->Unit(benchmark::kMicrosecond);
}
