/*
 * Does the arithmetic on a stereo block: clearing it, adding signals, fading the sum and writing
 * it as 16-bit samples.
 */
#include "engine/audio/AudioBlock.h"

#include <algorithm>

namespace Tavrel
{
void AudioBlock::Clear(size_t frames)
{
    left.assign(frames, 0.0f);
    right.assign(frames, 0.0f);
    // Only resized, so voice may still hold values of an earlier sound.
    voice.resize(frames);
}

// The second gain belongs to the frame after the last: from 0 to 1 over 4 frames gives 0, 0.25,
// 0.5, 0.75. The next block can then start at 1 without a jump.
void AudioBlock::Add(const float* toLeft, const float* toRight, size_t frames, SideGains from, SideGains to)
{
    float* const leftSide = left.data();
    float* const rightSide = right.data();
    const SideGains step = {(to.left - from.left) / float(frames), (to.right - from.right) / float(frames)};
    for (size_t i = 0; i < frames; ++i)
    {
        const float at = float(int32_t(i));
        leftSide[i] += toLeft[i] * (from.left + step.left * at);
        rightSide[i] += toRight[i] * (from.right + step.right * at);
    }
}

void AudioBlock::Fade(float from, float to)
{
    // The maximum avoids a division by 0 for an empty block.
    const float step = (to - from) / float(std::max<size_t>(left.size(), 1));
    for (size_t i = 0; i < left.size(); ++i)
    {
        const float gain = from + step * float(i);
        left[i] *= gain;
        right[i] *= gain;
    }
}

void AudioBlock::Write(int16_t* to) const
{
    for (size_t i = 0; i < left.size(); ++i)
    {
        to[2 * i] = int16_t(std::clamp(left[i], -32768.0f, 32767.0f));
        to[2 * i + 1] = int16_t(std::clamp(right[i], -32768.0f, 32767.0f));
    }
}
}
