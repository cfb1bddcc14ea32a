#pragma once

#include "engine/audio/SampleStream.h"
#include "engine/core/FileSystem.h"

#include <memory>
#include <vector>

namespace Tavrel
{
// Decodes an Ogg Vorbis file piece by piece. Reading on from the last position, or from slightly before it, is fast;
// other positions must be searched for.
class OggSampleStream : public SampleStream
{
public:
    static SmartPtr<OggSampleStream> Open(const AsciiString& path); // null if it fails, which is logged
    ~OggSampleStream() override;

    uint32_t GetSampleRate() const override { return sampleRate; }
    uint32_t GetChannelCount() const override { return channelCount; }
    uint32_t GetLength() const override { return length; }
    uint32_t GetLoopPoint() const override { return loopPoint; }
    void Read(int16_t* to, uint32_t first, uint32_t last) override;

private:
    struct Decoder;

    OggSampleStream(const AsciiString& path, std::unique_ptr<FileStream> file);
    const char* ReadHeader(); // returns an error message, or null
    void DecodeUpTo(uint32_t last);

    AsciiString path;
    std::unique_ptr<Decoder> decoder;
    uint32_t sampleRate = 0;
    uint32_t channelCount = 0;
    uint32_t length = 0;
    uint32_t loopPoint = NoLoop;

    std::vector<int16_t> window; // the last decoded frames
    uint32_t windowStart = 0;    // number of its first frame
};
}
