#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Tavrel
{
struct SideGains
{
    float left;
    float right;
};

// A stretch of stereo sound on its way through the mixers. Values are those of 16-bit samples, and may go beyond them
// until the block is written out.
struct AudioBlock
{
    std::vector<float> left;
    std::vector<float> right;
    std::vector<float> voice; // room for the next sound

    size_t GetLength() const { return left.size(); }
    void Clear(size_t frames);

    // Adds a signal to each side of the first frames. The gains move evenly from the first to the second.
    void Add(const float* toLeft, const float* toRight, size_t frames, SideGains from, SideGains to);

    void Write(int16_t* to) const; // left and right interleaved, clamped to 16 bits
};
}
