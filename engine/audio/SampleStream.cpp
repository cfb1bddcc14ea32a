/*
 * Builds the chain of streams behind a sound: the Ogg file, its conversion to the mixer's rate
 * and, for buffered sounds, a copy of the result in memory. Callers see only SampleStream, and
 * GetSamples tells them whether the whole sound is in memory.
 */
#include "engine/audio/SampleStream.h"

#include "engine/audio/OggSampleStream.h"
#include "engine/audio/ResamplingStream.h"

#include <vector>

namespace Tavrel
{
namespace
{
// A whole sound in memory
class BufferedSampleStream : public SampleStream
{
public:
    explicit BufferedSampleStream(SampleStream& source)
        : sampleRate(source.GetSampleRate()), channelCount(source.GetChannelCount()), length(source.GetLength()),
          loopPoint(source.GetLoopPoint()), samples(size_t(length) * channelCount)
    {
        // The source is read once and not kept, so its file and decoder can be released
        // afterwards.
        source.Read(samples.data(), 0, length);
    }

    uint32_t GetSampleRate() const override { return sampleRate; }
    uint32_t GetChannelCount() const override { return channelCount; }
    uint32_t GetLength() const override { return length; }
    uint32_t GetLoopPoint() const override { return loopPoint; }
    const int16_t* GetSamples() const override { return samples.data(); }
    void Read(int16_t* to, uint32_t first, uint32_t last) override
    {
        // Also keeps the subtraction below from wrapping around when first is beyond the end.
        if (first < std::min(last, length))
            std::copy_n(samples.data() + size_t(first) * channelCount,
                        size_t(std::min(last, length) - first) * channelCount, to);
    }

private:
    // Nothing changes after construction, so several cursors can read the same sound
    // independently.
    const uint32_t sampleRate;
    const uint32_t channelCount;
    const uint32_t length;
    const uint32_t loopPoint;
    std::vector<int16_t> samples;
};
}

SmartPtr<SampleStream> OpenSoundStream(const AsciiString& path, bool isBuffered, bool isMono, uint32_t outputRate)
{
    const SmartPtr<OggSampleStream> file = OggSampleStream::Open(path);
    if (!file)
        return nullptr;
    // Used even if the rates agree; then it only passes frames on or mixes them to mono.
    SmartPtr<SampleStream> stream = MakeSmart<ResamplingStream>(file, isMono, outputRate);
    if (isBuffered)
        return MakeSmart<BufferedSampleStream>(*stream);
    return stream;
}
}
