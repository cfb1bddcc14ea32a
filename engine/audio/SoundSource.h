#pragma once

#include "engine/audio/MixerSource.h"
#include "engine/audio/SampleStream.h"

#include <vector>

namespace Tavrel
{
// A sound for channels to play; if it is in memory, several can play it at once.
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

// Plays a stream's samples at any pitch, with its loop.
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
    uint64_t position = 0;       // in frames, as 32.32 fixed point
    std::vector<int16_t> pieces; // used when the frames aren't contiguous
};
}
