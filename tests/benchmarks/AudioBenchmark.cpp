/*
 * Measures how long the mixer takes for one block of sound with many voices. The mixer, its
 * channels and the shared sound are built once, outside the timed loop. The samples are computed
 * beforehand and lie in memory, so neither files nor decoding add to the time.
 */
#include "engine/audio/AudioMixer.h"
#include "engine/audio/SoundSource.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace
{
using namespace Tavrel;

class WaveInMemory : public SampleStream
{
public:
    WaveInMemory()
    {
        // One second of a sine of about 351 Hz, as 0.05 radians a sample make roughly 126 samples
        // a period.
        for (size_t i = 0; i < samples.size(); ++i)
            samples[i] = int16_t(8000 * std::sin(0.05 * double(i)));
    }
    uint32_t GetSampleRate() const override { return 44100; }
    uint32_t GetChannelCount() const override { return 1; }
    uint32_t GetLength() const override { return uint32_t(samples.size()); }
    uint32_t GetLoopPoint() const override { return 0; }
    const int16_t* GetSamples() const override { return samples.data(); }
    // The range excludes last, so the target needs room for last - first samples.
    void Read(int16_t* to, uint32_t first, uint32_t last) override
    {
        std::copy(samples.begin() + first, samples.begin() + last, to);
    }

private:
    std::vector<int16_t> samples = std::vector<int16_t>(44100);
};

// Mixes 32 looped mono sounds, each with its own pitch and position, to 48 kHz stereo
void MixThirtyTwoVoices(benchmark::State& state)
{
    constexpr uint32_t Rate = 48000;
    constexpr size_t Frames = 1024;
    const auto mixer = MakeSmart<AudioMixer>(Rate);
    const auto sound = MakeSmart<SoundSource>(MakeSmart<WaveInMemory>(), "wave");
    for (int i = 0; i < 32; ++i)
    {
        const auto channel = MakeSmart<PannedMixerChannel>(sound);
        // The pitch is the logarithm of a ratio: voice 0 has 0.75 * 44100 / 48000 = 0.689, which
        // gives -0.54.
        channel->SetPitch(std::log2((0.75f + 0.025f * float(i)) * 44100 / Rate));
        channel->SetPanGain(-1.0f + 2.0f * float(i) / 31, 0.5f);
        mixer->AddInput(channel);
    }
    AudioBlock block;
    std::vector<int16_t> samples(Frames * 2);
    for (auto _ : state)
    {
        block.Clear(Frames);
        mixer->Mix(block);
        block.Write(samples.data());
        benchmark::DoNotOptimize(samples.data());
    }
    // The inverted rate is time spent per hundredth of the sound's length. 1000 blocks last 21.3
    // seconds, so mixing them in 0.1 seconds shows about 0.47.
    state.counters["% of real time"] = benchmark::Counter(double(state.iterations()) * Frames / Rate / 100,
                                                          benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(MixThirtyTwoVoices)->Unit(benchmark::kMicrosecond);
}
