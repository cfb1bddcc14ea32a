#pragma once

#include "engine/audio/SampleStream.h"

#include <vector>

namespace Tavrel
{
// Converts a stream to another sample rate: interpolates for a higher one, averages for a lower one. The result doesn't
// depend on how the reading is divided.
class ResamplingStream : public SampleStream
{
public:
    ResamplingStream(SmartPtr<SampleStream> source, bool isMono, uint32_t outputRate); // mono: averages the channels

    uint32_t GetSampleRate() const override { return outputRate; }
    uint32_t GetChannelCount() const override { return isMono ? 1 : source->GetChannelCount(); }
    uint32_t GetLength() const override { return length; }
    uint32_t GetLoopPoint() const override { return loopPoint; }
    void Read(int16_t* to, uint32_t first, uint32_t last) override;

private:
    uint32_t OwnFrame(uint32_t sourceFrame) const;
    void ReadPiece(int16_t* to, uint32_t first, uint32_t last);
    const int16_t* ReadSource(uint32_t first, uint32_t last); // converted to mono if requested

    const SmartPtr<SampleStream> source;
    const bool isMono;
    const uint32_t outputRate;
    const uint32_t sourceRate;
    uint32_t length = 0;
    uint32_t loopPoint = NoLoop;
    std::vector<int16_t> window; // the source's frames of one piece
};
}
