/*
 * Delivers another stream's frames at a new rate and, if requested, in mono. Read splits a request
 * into pieces, ReadPiece works out which source frames each one needs, and ReadSource loads them
 * into the window. Interpolate or Average then computes the output. Each position is derived from
 * the absolute frame number in whole numbers, so no rounding error builds up from piece to piece.
 */
#include "engine/audio/ResamplingStream.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Limits the window's size, however much is read at once.
constexpr uint32_t PieceLength = 4096; // in frames of the new rate

// In both functions, source frame i covers the time from i * outputRate to (i + 1) * outputRate, and output frame x
// that from x * sourceRate to (x + 1) * sourceRate, so all positions are whole numbers.

void Interpolate(const int16_t* frames, uint32_t channels, uint32_t last, uint64_t place, uint32_t sourceRate,
                 uint32_t outputRate, int16_t* to, uint32_t count)
{
    const float scale = 1.0f / float(outputRate);
    uint32_t frame = 0;
    // The distance past the current source frame, in units of 1 / outputRate. From 22050 to 44100
    // Hz, output frame 3 is at 66150: source frame 1 and a rest of 22050, so halfway to frame 2.
    uint32_t rest = uint32_t(place % outputRate);
    for (uint32_t i = 0; i < count; ++i)
    {
        const int16_t* before = frames + size_t(frame) * channels;
        // After the last loaded frame there is nothing to approach, so that frame is held.
        const int16_t* after = frames + size_t(std::min(frame + 1, last)) * channels;
        for (uint32_t channel = 0; channel < channels; ++channel)
            *to++ = int16_t(float(before[channel]) + float(after[channel] - before[channel]) * (float(rest) * scale));
        rest += sourceRate;
        // One step is enough, because the source rate isn't higher than the output rate here.
        if (rest >= outputRate)
        {
            rest -= outputRate;
            ++frame;
        }
    }
}

void Average(const int16_t* frames, uint32_t channels, uint32_t last, uint64_t place, uint32_t sourceRate,
             uint32_t outputRate, int16_t* to, uint32_t count)
{
    uint32_t frame = 0;
    // From 48000 to 32000 Hz, an output frame covers 48000 units and a source frame 32000. The
    // first output frame takes 32000 units of source frame 0 and 16000 of frame 1, the second the
    // other 16000 of frame 1 and all of frame 2.
    uint64_t left = outputRate - place % outputRate; // remaining part of the current source frame
    for (uint32_t i = 0; i < count; ++i)
    {
        // Enough for the one or two channels that OggSampleStream accepts.
        int64_t sums[2] = {};
        for (uint64_t missing = sourceRate; missing > 0;)
        {
            const uint64_t share = std::min(left, missing);
            for (uint32_t channel = 0; channel < channels; ++channel)
                sums[channel] += int64_t(share) * frames[size_t(std::min(frame, last)) * channels + channel];
            missing -= share;
            left -= share;
            if (left == 0)
            {
                left = outputRate;
                ++frame;
            }
        }
        // The shares add up to sourceRate, so the quotient is a weighted average and fits 16 bits.
        for (uint32_t channel = 0; channel < channels; ++channel)
            *to++ = int16_t(sums[channel] / sourceRate);
    }
}
}

ResamplingStream::ResamplingStream(SmartPtr<SampleStream> stream, bool mono, uint32_t rate)
    : source(std::move(stream)), isMono(mono), outputRate(rate), sourceRate(source->GetSampleRate())
{
    // With a rate of zero the length stays 0, so Read never reaches the divisions.
    if (sourceRate == 0 || outputRate == 0)
        return;
    length = OwnFrame(source->GetLength());
    if (source->GetLoopPoint() != NoLoop)
        loopPoint = OwnFrame(source->GetLoopPoint());
}

uint32_t ResamplingStream::OwnFrame(uint32_t sourceFrame) const
{
    // Rounds up only from three quarters of a frame. From 32000 to 24000 Hz, source frame 1 is at
    // 0.75 and becomes 1, while frame 2 is at 1.5 and also becomes 1.
    return uint32_t((uint64_t(sourceFrame) * outputRate + sourceRate / 4) / sourceRate);
}

void ResamplingStream::Read(int16_t* to, uint32_t first, uint32_t last)
{
    for (last = std::min(last, length); first < last;)
    {
        const uint32_t end = std::min(last, first + PieceLength);
        ReadPiece(to, first, end);
        to += size_t(end - first) * GetChannelCount();
        first = end;
    }
}

void ResamplingStream::ReadPiece(int16_t* to, uint32_t first, uint32_t last)
{
    // Nothing to convert, so the source writes directly to the caller's memory.
    if (sourceRate == outputRate && !isMono)
        return source->Read(to, first, last);

    const uint32_t sourceLength = source->GetLength();
    const uint64_t place = uint64_t(first) * sourceRate;
    const uint32_t begin = std::min(uint32_t(place / outputRate), sourceLength - 1);
    // The end is exclusive. From 22050 to 44100 Hz, output frames 0 to 4095 need source frames up
    // to 2048, and this gives 2050. The next piece begins at 2048, slightly before the end of this
    // one, which OggSampleStream can serve from its window.
    const uint64_t behind = uint64_t(last) * sourceRate / outputRate + 2; // one more for interpolation
    const uint32_t end = uint32_t(std::min<uint64_t>(behind, sourceLength));
    const int16_t* frames = ReadSource(begin, end);
    const auto convert = outputRate >= sourceRate ? Interpolate : Average;
    // The third argument is the index of the last loaded frame, counted from begin.
    convert(frames, GetChannelCount(), end - begin - 1, place, sourceRate, outputRate, to, last - first);
}

const int16_t* ResamplingStream::ReadSource(uint32_t first, uint32_t last)
{
    const uint32_t channels = source->GetChannelCount();
    window.resize(size_t(last - first) * channels);
    source->Read(window.data(), first, last);
    // Works in place, since sample i is written only after samples 2i and 2i + 1 have been read.
    // The second half of the window keeps old values that ReadPiece doesn't use.
    if (isMono && channels == 2)
        for (size_t i = 0; i < window.size() / 2; ++i)
            window[i] = int16_t((window[2 * i] + window[2 * i + 1]) / 2);
    return window.data();
}
}
