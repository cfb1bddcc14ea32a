#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

#include <cstdint>

namespace Tavrel
{
// The 16-bit samples of a sound. A frame contains one sample per channel.
class SampleStream : public RefCountedBase
{
public:
    static constexpr uint32_t NoLoop = UINT32_MAX;

    virtual uint32_t GetSampleRate() const = 0;
    virtual uint32_t GetChannelCount() const = 0;
    virtual uint32_t GetLength() const = 0;    // in frames
    virtual uint32_t GetLoopPoint() const = 0; // where to continue after the end, or NoLoop

    // Writes frames first to last - 1. Frames beyond the end aren't written.
    virtual void Read(int16_t* to, uint32_t first, uint32_t last) = 0;

    virtual const int16_t* GetSamples() const { return nullptr; } // the whole sound, or null if it isn't in memory
};

// Opens an Ogg file for a mixer with the given rate. Buffered sounds are decoded now and can play several times at
// once; others are decoded during playback, one at a time. Null if the file is missing or damaged.
SmartPtr<SampleStream> OpenSoundStream(const AsciiString& path, bool isBuffered, bool isMono, uint32_t outputRate);
}
