#include "engine/audio/SoundSource.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr double One = 4294967296.0; // one frame, in the units of positions
constexpr float SpeakerAngle = 1.0471967f;
constexpr double HighestPitch = 16.0;

constexpr size_t PickedAtOnce = 4; // the samples must extend this far beyond the last one that is heard

// Combines a sample (lower half) with the next one (upper half)
template <uint32_t Stride>
int32_t PickNeighbours(const int16_t* samples, uint64_t position)
{
    const int16_t* const at = samples + (position >> 32) * Stride;
    return int32_t(uint32_t(uint16_t(at[0])) | uint32_t(uint16_t(at[Stride])) << 16);
}

// Interpolates between one channel's samples. Fetching and interpolating are separate loops, so that the compiler can
// vectorise the second one.
template <uint32_t Stride>
void Resample(const int16_t* samples, uint64_t position, uint64_t step, float* to, size_t frames)
{
    constexpr size_t PieceLength = 256;
    constexpr float PartScale = 1.0f / (1 << 24);
    int32_t neighbours[PieceLength];

    for (position &= UINT32_MAX; frames > 0;)
    {
        const size_t count = std::min(frames, PieceLength);
        uint32_t part = uint32_t(position);
        for (size_t i = 0; i < count; i += PickedAtOnce, position += PickedAtOnce * step)
        {
            neighbours[i] = PickNeighbours<Stride>(samples, position);
            neighbours[i + 1] = PickNeighbours<Stride>(samples, position + step);
            neighbours[i + 2] = PickNeighbours<Stride>(samples, position + 2 * step);
            neighbours[i + 3] = PickNeighbours<Stride>(samples, position + 3 * step);
        }
        for (size_t i = 0; i < count; ++i, part += uint32_t(step))
        {
            const float sample = float((neighbours[i] << 16) >> 16);
            const float next = float(neighbours[i] >> 16);
            to[i] = sample + (next - sample) * (float(int32_t(part >> 8)) * PartScale);
        }
        to += count;
        frames -= count;
    }
}

// Each speaker is louder the closer the sound is to it. The total volume doesn't depend on the position.
SideGains GetGains(const AudioPlacement& placement, float angle, float panWidth)
{
    const auto nearness = [&](float speaker)
    {
        const float distance = placement.pan + angle - speaker;
        return std::exp(-distance * distance / panWidth);
    };
    const float left = nearness(-SpeakerAngle);
    const float right = nearness(SpeakerAngle);
    const float scale = placement.volume / std::hypot(left, right);
    return {left * scale, right * scale};
}
}

SoundSource::SoundSource(SmartPtr<SampleStream> samples, const AsciiString& soundName)
    : stream(std::move(samples)), name(soundName)
{
}

std::unique_ptr<SourceCursor> SoundSource::CreateCursor() { return std::make_unique<SoundCursor>(stream); }

SoundCursor::SoundCursor(SmartPtr<SampleStream> samples)
    : stream(std::move(samples)), channelCount(stream->GetChannelCount()), end(stream->GetLength()),
      loopStart(stream->GetLoopPoint() < end ? stream->GetLoopPoint() : end)
{
}

void SoundCursor::Seek(uint32_t frame)
{
    position = uint64_t(frame) << 32;
    Wrap();
}

bool SoundCursor::Render(const AudioSpan& span)
{
    if (GetPosition() >= end)
        return false;
    const uint64_t step = uint64_t(std::clamp(span.pitch, 0.0, HighestPitch) * One);
    if (span.from.volume > 0.0f || span.to.volume > 0.0f)
    {
        const uint64_t last = (position & UINT32_MAX) + step * (span.frames + PickedAtOnce);
        const int16_t* samples = Fetch(size_t(last >> 32) + 2);
        AudioBlock& block = span.block;
        for (uint32_t channel = 0; channel < channelCount; ++channel)
        {
            const auto resample = channelCount == 1 ? Resample<1> : Resample<2>;
            resample(samples + channel, position, step, block.voice.data(), span.frames);
            const float angle = channelCount == 1 ? 0.0f : channel == 0 ? -SpeakerAngle : SpeakerAngle;
            const SideGains from = GetGains(span.from, angle, span.panWidth);
            const SideGains to = GetGains(span.to, angle, span.panWidth);
            block.Add(block.voice.data(), block.voice.data(), span.frames, from, to);
        }
    }
    position += step * span.frames;
    return Wrap();
}

// Returns the next frames as they will be heard: repeated in a loop, or followed by silence.
const int16_t* SoundCursor::Fetch(size_t frames)
{
    uint32_t first = GetPosition();
    const int16_t* all = stream->GetSamples();
    if (all && first + frames <= end)
        return all + size_t(first) * channelCount;

    pieces.resize(frames * channelCount);
    for (size_t done = 0; done < frames;)
    {
        if (first >= end && loopStart == end)
        {
            std::fill(pieces.begin() + ptrdiff_t(done * channelCount), pieces.end(), int16_t(0));
            break;
        }
        if (first >= end)
            first = loopStart;
        const uint32_t piece = uint32_t(std::min<size_t>(frames - done, end - first));
        stream->Read(pieces.data() + done * channelCount, first, first + piece);
        first += piece;
        done += piece;
    }
    return pieces.data();
}

// Jumps back into the loop after the end. Returns false if there is no loop.
bool SoundCursor::Wrap()
{
    if (GetPosition() < end)
        return true;
    if (loopStart == end)
        return false;
    const uint64_t length = uint64_t(end - loopStart) << 32;
    position = (uint64_t(loopStart) << 32) + (position - (uint64_t(end) << 32)) % length;
    return true;
}
}
