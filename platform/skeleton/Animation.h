#pragma once

#include "platform/skeleton/Pose.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Skeletal
{

// A cubic curve between two keys, over 0 to 1. Keys that hold their value have only the first term.
struct Cubic
{
    float value = 0, first = 0, second = 0, third = 0;

    float At(float t) const { return ((third * t + second) * t + first) * t + value; }
};

// How a value of one bone or slot changes over time: curves through keys
struct Curves
{
    enum class Channel : uint8_t
    {
        Rotate,    // degrees, added to the setup pose
        Translate, // x and y, added
        Scale,     // x and y, multiplied
        Colour     // red, green, blue and alpha of a slot, multiplied
    };

    static int GetWidth(Channel channel) { return channel == Channel::Rotate ? 1 : channel == Channel::Colour ? 4 : 2; }
    int GetWidth() const { return GetWidth(channel); }
    float GetValue(size_t key, int part) const { return spans[key * size_t(GetWidth()) + size_t(part)].value; }

    Channel channel = Channel::Rotate;
    int target = 0;           // bone, or slot for a colour
    std::vector<float> times; // times of the keys, in seconds; never empty
    std::vector<Cubic> spans; // from each key to the next, one for each value of the channel
};

struct LookKey
{
    float time = 0;
    int look = -1;
};

struct Looks
{
    int slot = 0;
    std::vector<LookKey> keys;
};

struct DrawOrderKey
{
    float time = 0;
    std::vector<uint16_t> order;
};

struct EventKey
{
    float time = 0;
    int event = 0;
};

struct Animation
{
    // Changes only the bones and slots that this animation moves.
    void Apply(float time, const Pose& setup, Pose& pose) const;

    std::string name;
    float duration = 0;
    bool adds = false; // moves bones from where they are, not from the setup pose
    std::vector<Curves> curves;
    std::vector<Looks> looks;
    std::vector<DrawOrderKey> drawOrders;
    std::vector<EventKey> events; // sorted by time
};

}
