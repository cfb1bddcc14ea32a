/*
 * Makes test tones and measures sampled ones. ToneStream calculates each sample from its frame
 * number alone, so reads may come in any order. The two functions take the consecutive samples of
 * one channel: GetTone finds how loud a single frequency is, and GetSharpestCorner finds sudden
 * jumps.
 */
#pragma once

#include "engine/audio/SampleStream.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

namespace Tavrel
{
// A tone that is calculated when it is read
class ToneStream : public SampleStream
{
public:
    ToneStream(uint32_t sampleRate, double frequency, double seconds, uint32_t loop = NoLoop, uint32_t channels = 1)
        : rate(sampleRate), length(uint32_t(sampleRate * seconds)), loopPoint(loop), channelCount(channels),
          step(2 * std::numbers::pi * frequency / sampleRate)
    {
    }

    uint32_t GetSampleRate() const override { return rate; }
    uint32_t GetChannelCount() const override { return channelCount; }
    uint32_t GetLength() const override { return length; }
    uint32_t GetLoopPoint() const override { return loopPoint; }
    // Writes the same value to each channel of a frame. Frames from length on are not written, so
    // the buffer keeps what it held there.
    void Read(int16_t* to, uint32_t first, uint32_t last) override
    {
        for (uint32_t frame = first; frame < std::min(last, length); ++frame)
            for (uint32_t channel = 0; channel < channelCount; ++channel)
                *to++ = int16_t(std::lround(Amplitude * std::sin(step * frame)));
    }

    static constexpr double Amplitude = 10000;

private:
    const uint32_t rate;
    const uint32_t length;
    const uint32_t loopPoint;
    const uint32_t channelCount;
    const double step;
};

// The amplitude of a single frequency in a signal
template <typename Sample>
double GetTone(std::span<const Sample> signal, double frequency, double rate)
{
    double sine = 0;
    double cosine = 0;
    for (size_t i = 0; i < signal.size(); ++i)
    {
        const double angle = 2 * std::numbers::pi * frequency * double(i) / rate;
        sine += double(signal[i]) * std::sin(angle);
        cosine += double(signal[i]) * std::cos(angle);
    }
    // Over whole turns, a tone of amplitude A sums to about A * size / 2, hence the factor 2.
    // hypot makes the phase irrelevant. The signal must not be empty.
    return 2 * std::hypot(sine, cosine) / double(signal.size());
}

// The sharpest corner of a signal. A click is much sharper than any corner of the sound itself.
template <typename Sample>
double GetSharpestCorner(std::span<const Sample> signal)
{
    double sharpest = 0;
    // This is the second difference: 100, 200, 300 gives 0, but 0, 0, 1000 gives 1000. Fewer than
    // three samples give 0.
    for (size_t i = 2; i < signal.size(); ++i)
        sharpest = std::max(sharpest, std::abs(double(signal[i]) - 2.0 * signal[i - 1] + double(signal[i - 2])));
    return sharpest;
}
}
