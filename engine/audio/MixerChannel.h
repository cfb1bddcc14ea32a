#pragma once

#include "engine/audio/MixerSource.h"
#include "engine/core/Mutex.h"
#include "engine/core/WeakPtr.h"

#include <atomic>
#include <optional>

namespace Tavrel
{
class AudioMixer;

// One input of a mixer: plays a source with a volume and a pitch of its own. Changes take effect with the
// next stretch that is mixed, and volumes glide there, so that nothing clicks. Safe from any thread.
class MixerChannel : public RefCountedBase
{
public:
    explicit MixerChannel(SmartPtr<MixerSource> source);

    void SetVolume(float volume);
    void FadeVolume(float from, float to, float seconds);
    void FadeTo(float to, float seconds);  // from where it is now
    void SetStopWhenSilent(bool isWanted); // the mixer drops it once its volume has come to 0
    void SetPitch(float octaves);
    void SetPaused(bool isWanted);

    // Restarts at a frame. With another channel, the frame counts from its position, so that tracks change in step.
    void StartAt(int64_t frame, SmartPtr<MixerChannel> inStepWith = {});
    void StartAtSeconds(double seconds, SmartPtr<MixerChannel> inStepWith = {});
    void Rewind() { StartAt(0); }

    float GetVolume() const;           // the current value of a fade
    double GetPositionSeconds() const; // -1 before it has played
    bool IsPaused() const;
    bool IsPlaying() const; // it belongs to a mixer, though it may be paused

protected:
    virtual AudioPlacement Place(float volume) const { return {volume, 0.0f}; } // called with the mutex held

    mutable Mutex mutex; // for what others set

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
        float slope = 0.0f; // a second

        void Advance(float seconds);
    };

    // For the mixer's thread
    void Update(AudioBlock& block, float panWidth);                // restarts if requested
    bool Render(AudioBlock& block, float seconds, float panWidth); // false once it is over
    void RenderEnd(AudioBlock& block, float panWidth);             // fades what was heard last within moments
    bool IsStarting() const;

    const SmartPtr<MixerSource> source;
    WeakPtr<AudioMixer> owner;
    Ramp volume;
    double pitch = 1.0;
    bool isPaused = false;
    bool stopsWhenSilent = false;
    std::optional<Start> nextStart;
    std::atomic<int64_t> position = -1;

    std::unique_ptr<SourceCursor> cursor; // of the mixer's thread, like the next ones
    std::optional<AudioPlacement> heard;  // at the end of the last stretch
    double heardPitch = 1.0;
};

// A channel with a place between the speakers.
class PannedMixerChannel : public MixerChannel
{
public:
    using MixerChannel::MixerChannel;

    void SetPanGain(float pan, float gain); // an angle in radians, a factor from 0 to 1

private:
    AudioPlacement Place(float volume) const override { return {volume * gain, pan}; }

    float pan = 0.0f;
    float gain = 1.0f;
};
}
