/*
 * Plays a source through a cursor, with volume, pitch, pause and restart set from other threads.
 * Setters only store values under the mutex. The mixing thread picks them up once per block, first
 * in Update for restarts and then in Render, and uses cursor and heard without a lock. The
 * placement in heard links the blocks: each one starts at the gains where the last one ended.
 */
#include "engine/audio/MixerChannel.h"

#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr size_t EndFrames = 256; // short enough to sound like a sudden end, long enough not to click
}

MixerChannel::MixerChannel(SmartPtr<MixerSource> mixerSource) : source(std::move(mixerSource)) {}

void MixerChannel::SetVolume(float value) { FadeVolume(value, value, 0.0f); }

// Without a positive duration the volume jumps to the second value and the first is ignored. A
// fade from 1 to 0 in 2 seconds has a slope of -0.5, so a block of 0.5 seconds ends at 0.75.
void MixerChannel::FadeVolume(float from, float to, float seconds)
{
    MutexLock lock(mutex);
    volume = seconds > 0.0f ? Ramp{from, to, (to - from) / seconds} : Ramp{to, to, 0.0f};
}

// Holds the lock while FadeVolume takes it again, so that the volume can't change between reading
// it and starting the fade.
void MixerChannel::FadeTo(float to, float seconds)
{
    MutexLock lock(mutex);
    FadeVolume(volume.value, to, seconds);
}

void MixerChannel::SetStopWhenSilent(bool isWanted)
{
    MutexLock lock(mutex);
    stopsWhenSilent = isWanted;
}

void MixerChannel::SetPitch(float octaves)
{
    MutexLock lock(mutex);
    // One octave up doubles the speed factor, one down halves it, and 0 gives 1.
    pitch = std::exp2(octaves);
}

void MixerChannel::SetPaused(bool isWanted)
{
    MutexLock lock(mutex);
    isPaused = isWanted;
}

void MixerChannel::StartAt(int64_t frame, SmartPtr<MixerChannel> inStepWith)
{
    const uint32_t start = uint32_t(std::clamp<int64_t>(frame, 0, INT32_MAX));
    MutexLock lock(mutex);
    nextStart = Start{start, std::move(inStepWith)};
    // Set at once, so that GetPositionSeconds reports the new place before the next block is
    // mixed.
    position = start;
}

void MixerChannel::StartAtSeconds(double seconds, SmartPtr<MixerChannel> inStepWith)
{
    const double frame = std::clamp(seconds * source->GetSampleRate(), 0.0, double(INT32_MAX));
    StartAt(int64_t(frame), std::move(inStepWith));
}

float MixerChannel::GetVolume() const
{
    MutexLock lock(mutex);
    return volume.value;
}

double MixerChannel::GetPositionSeconds() const
{
    // Read once, so that the test and the division use the same value while the mixing thread
    // moves on.
    const int64_t frame = position;
    return frame < 0 ? -1.0 : double(frame) / source->GetSampleRate();
}

bool MixerChannel::IsPaused() const
{
    MutexLock lock(mutex);
    return isPaused;
}

bool MixerChannel::IsPlaying() const
{
    MutexLock lock(mutex);
    return bool(owner.Lock());
}

bool MixerChannel::IsStarting() const
{
    MutexLock lock(mutex);
    return nextStart.has_value();
}

void MixerChannel::Ramp::Advance(float seconds)
{
    value += slope * seconds;
    // A step past the target is cut back to it. Without a slope, value already equals target and
    // stays.
    if (slope > 0.0f ? value >= target : value <= target)
    {
        value = target;
        slope = 0.0f;
    }
}

void MixerChannel::Update(AudioBlock& block, float panWidth)
{
    std::optional<Start> start;
    {
        MutexLock lock(mutex);
        start = std::exchange(nextStart, std::nullopt);
    }
    if (!start)
        return;
    // Must come before the cursor is replaced, because it fades out the old sound with the old
    // cursor.
    RenderEnd(block, panWidth);
    // A start at frame 100 in step with a channel at 48000 seeks to 48100. A channel that hasn't
    // played yet is at -1 and counts as 0.
    const int64_t other = start->inStepWith ? std::max<int64_t>(start->inStepWith->position, 0) : 0;
    cursor = source->CreateCursor();
    cursor->Seek(uint32_t(std::min<int64_t>(start->frame + other, INT32_MAX)));
    position = cursor->GetPosition();
}

bool MixerChannel::Render(AudioBlock& block, float seconds, float panWidth)
{
    AudioPlacement from;
    AudioPlacement to;
    bool isHeld;
    bool isOver;
    {
        MutexLock lock(mutex);
        isHeld = isPaused;
        from = Place(volume.value);
        if (!isHeld)
            volume.Advance(seconds);
        // Pausing fades to 0 within one block, while the ramp of the volume stands still. Later
        // blocks return early and leave the cursor where it is.
        to = Place(isHeld ? 0.0f : volume.value);
        isOver = stopsWhenSilent && volume.value <= 0.0f;
        heardPitch = pitch;
    }
    if (isHeld && (!heard || heard->volume <= 0.0f))
        return true;

    if (!cursor)
        cursor = source->CreateCursor();
    // After a start heard is empty, so the sound begins at its own volume instead of fading in.
    const AudioSpan span = {block, block.GetLength(), heard.value_or(from), to, heardPitch, panWidth};
    const bool goesOn = cursor->Render(span);
    heard = to;
    position = cursor->GetPosition();
    return goesOn && !isOver;
}

// Renders at most 256 frames down to 0 at the same pan, and nothing if the channel was already
// silent. Clearing heard keeps a restarted sound from taking over the old gains.
void MixerChannel::RenderEnd(AudioBlock& block, float panWidth)
{
    if (cursor && heard && heard->volume > 0.0f)
        cursor->Render(
            {block, std::min(EndFrames, block.GetLength()), *heard, {0.0f, heard->pan}, heardPitch, panWidth});
    heard.reset();
}

void PannedMixerChannel::SetPanGain(float newPan, float newGain)
{
    MutexLock lock(mutex);
    pan = newPan;
    gain = std::clamp(newGain, 0.0f, 1.0f);
}
}
