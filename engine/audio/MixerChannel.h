#pragma once

#include "engine/audio/MixerSource.h"
#include "engine/core/Mutex.h"
#include "engine/core/WeakPtr.h"

#include <atomic>
#include <optional>

namespace Tavrel
{
class AudioMixer;

// An input of a mixer: plays a source with its own volume and pitch. Changes take effect with the next block; the
// volume changes gradually, to avoid clicks. Thread-safe.
class MixerChannel : public RefCountedBase
{
public:
    explicit MixerChannel(SmartPtr<MixerSource> source);

    void SetVolume(float volume);
    void FadeVolume(float from, float to, float seconds);
    void FadeTo(float to, float seconds);  // starts at the current volume
    void SetStopWhenSilent(bool isWanted); // removes it from the mixer once its volume has reached 0
    void SetPitch(float octaves);
    void SetPaused(bool isWanted);

    // Restarts at a frame. If another channel is given, the frame counts from that channel's position, so that both
    // play in step.
    void StartAt(int64_t frame, SmartPtr<MixerChannel> inStepWith = {});
    void StartAtSeconds(double seconds, SmartPtr<MixerChannel> inStepWith = {});
    void Rewind() { StartAt(0); }

    float GetVolume() const;           // the current value during a fade
    double GetPositionSeconds() const; // -1 if it hasn't played yet
    bool IsPaused() const;
    bool IsPlaying() const; // is in a mixer, but may be paused

protected:
    virtual AudioPlacement Place(float volume) const { return {volume, 0.0f}; } // called while the mutex is locked

    mutable Mutex mutex; // guards what other threads set

private:
    friend class AudioMixer;

    struct Start
    {
        uint32_t frame;
        SmartPtr<MixerChannel> inStepWith;
    };

    struct Ramp
    {
        float value = 1.0f;
        float target = 1.0f;
        float slope = 0.0f; // change per second

        void Advance(float seconds);
    };

    // For the mixing thread
    void Update(AudioBlock& block, float panWidth);                // restarts if requested
    bool Render(AudioBlock& block, float seconds, float panWidth); // false once it has ended
    void RenderEnd(AudioBlock& block, float panWidth);             // quickly fades out the last sound
    bool IsStarting() const;

    const SmartPtr<MixerSource> source;
    WeakPtr<AudioMixer> owner;
    Ramp volume;
    double pitch = 1.0;
    bool isPaused = false;
    bool stopsWhenSilent = false;
    std::optional<Start> nextStart;
    std::atomic<int64_t> position = -1;

    std::unique_ptr<SourceCursor> cursor; // only used by the mixing thread, like the next members
    std::optional<AudioPlacement> heard;  // at the end of the last block
    double heardPitch = 1.0;
};

// A channel with a position between the speakers.
class PannedMixerChannel : public MixerChannel
{
public:
    using MixerChannel::MixerChannel;

    void SetPanGain(float pan, float gain); // angle in radians, factor from 0 to 1

private:
    AudioPlacement Place(float volume) const override { return {volume * gain, pan}; }

    float pan = 0.0f;
    float gain = 1.0f;
};
}
