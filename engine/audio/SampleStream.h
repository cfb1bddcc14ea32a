#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

#include <cstdint>

namespace Tavrel
{
// The 16-bit samples of a sound. A frame holds one sample for each channel.
class SampleStream : public RefCountedBase
{
public:
    static constexpr uint32_t NoLoop = UINT32_MAX;

    virtual uint32_t GetSampleRate() const = 0;
    virtual uint32_t GetChannelCount() const = 0;
    virtual uint32_t GetLength() const = 0;    // in frames
    virtual uint32_t GetLoopPoint() const = 0; // the frame to continue at after the end, or NoLoop

    // Writes the frames from the first up to, not including, the last. Frames past the end are left alone.
    virtual void Read(int16_t* to, uint32_t first, uint32_t last) = 0;

    virtual const int16_t* GetSamples() const { return nullptr; } // all of them, when they lie in memory
};

// Opens an Ogg file for a mixer of the given rate. Buffered sounds are decoded now, and may play many times at once;
// others are decoded while they play, once at a time. Null if the file is missing or can't be read.
SmartPtr<SampleStream> OpenSoundStream(const AsciiString& path, bool isBuffered, bool isMono, uint32_t outputRate);
}
