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

// A block of stereo sound on its way through the mixers. Values are in the range of 16-bit samples, but may exceed it
// until the block is written out.
struct AudioBlock
{
    std::vector<float> left;
    std::vector<float> right;
    std::vector<float> voice; // temporary buffer for the next sound

    size_t GetLength() const { return left.size(); }
    void Clear(size_t frames);

    // Adds a signal to both sides of the first frames. The gains change evenly from the first to the second.
    void Add(const float* toLeft, const float* toRight, size_t frames, SideGains from, SideGains to);

    void Fade(float from, float to); // between two gains

    void Write(int16_t* to) const; // interleaves left and right, clamped to 16 bits
};
}
