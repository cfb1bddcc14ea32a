#pragma once

#include "engine/audio/MixerSource.h"
#include "engine/audio/SampleStream.h"

#include <vector>

namespace Tavrel
{
// A sound that channels can play: several at once when its samples lie in memory.
class SoundSource : public MixerSource
{
public:
    SoundSource(SmartPtr<SampleStream> stream, const AsciiString& name);

    const AsciiString& GetName() const { return name; }
    uint32_t GetSampleRate() const override { return stream->GetSampleRate(); }
    uint32_t GetChannelCount() const { return stream->GetChannelCount(); }
    uint32_t GetLength() const { return stream->GetLength(); }
    std::unique_ptr<SourceCursor> CreateCursor() override;

private:
    const SmartPtr<SampleStream> stream;
    const AsciiString name;
};

// Plays the samples of a stream at any pitch, and round its loop.
class SoundCursor : public SourceCursor
{
public:
    explicit SoundCursor(SmartPtr<SampleStream> stream);

    bool Render(const AudioSpan& span) override;
    void Seek(uint32_t frame) override;
    uint32_t GetPosition() const override { return uint32_t(position >> 32); }

private:
    const int16_t* Fetch(size_t frames);
    bool Wrap();

    const SmartPtr<SampleStream> stream;
    const uint32_t channelCount;
    const uint32_t end;
    const uint32_t loopStart;
    uint64_t position = 0;       // frames, with 32 bits behind the point
    std::vector<int16_t> pieces; // where the frames don't lie in one row
};
}
