#pragma once

#include "engine/audio/AudioBlock.h"
#include "engine/core/SmartPtr.h"

#include <memory>

namespace Tavrel
{
// Volume and direction of a sound. The angle is in radians from straight ahead; negative is left.
struct AudioPlacement
{
    float volume = 1.0f;
    float pan = 0.0f;
};

// The next piece for a cursor to play.
struct AudioSpan
{
    AudioBlock& block; // the sound is added at its start
    size_t frames;
    AudioPlacement from; // volume and direction change gradually
    AudioPlacement to;
    double pitch;   // source frames per frame of the block
    float panWidth; // see AudioMixer
};

// A channel's position in its source. Only used by the mixing thread.
class SourceCursor
{
public:
    virtual ~SourceCursor() = default;
    virtual bool Render(const AudioSpan& span) = 0; // advances the position; false once it has ended
    virtual void Seek(uint32_t frame) = 0;
    virtual uint32_t GetPosition() const = 0; // in source frames
};

// Something that a mixer's channel can play: a sound or another mixer.
class MixerSource : public RefCountedBase
{
public:
    virtual uint32_t GetSampleRate() const = 0;
    virtual std::unique_ptr<SourceCursor> CreateCursor() = 0; // at the start
};
}
