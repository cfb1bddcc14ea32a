#pragma once

#include "engine/audio/AudioBlock.h"
#include "engine/core/SmartPtr.h"

#include <memory>

namespace Tavrel
{
// How loud something plays, and where: an angle from straight ahead, in radians, to the left below 0.
struct AudioPlacement
{
    float volume = 1.0f;
    float pan = 0.0f;
};

// What a cursor is asked to play next.
struct AudioSpan
{
    AudioBlock& block; // the sound is added to its first frames
    size_t frames;
    AudioPlacement from; // volume and place glide
    AudioPlacement to;
    double pitch;   // source frames for each frame of the block
    float panWidth; // see AudioMixer
};

// A place in a source, from which one channel plays. Used by the mixing thread alone.
class SourceCursor
{
public:
    virtual ~SourceCursor() = default;
    virtual bool Render(const AudioSpan& span) = 0; // moves on; false once it has ended
    virtual void Seek(uint32_t frame) = 0;
    virtual uint32_t GetPosition() const = 0; // in source frames
};

// What a mixer's channel can play: a sound, or another mixer.
class MixerSource : public RefCountedBase
{
public:
    virtual uint32_t GetSampleRate() const = 0;
    virtual std::unique_ptr<SourceCursor> CreateCursor() = 0; // at the start
};
}
