#pragma once

#include <cstdint>
#include <vector>

namespace Skeletal
{

struct Colour
{
    float red = 1, green = 1, blue = 1, alpha = 1;
};

// A bone's transform relative to its parent
struct BonePose
{
    float x = 0, y = 0;
    float rotation = 0;
    float scaleX = 1, scaleY = 1;
};

struct SlotPose
{
    Colour colour;
    int look = -1; // what the slot shows; -1: nothing
};

// Everything that animations can change
struct Pose
{
    std::vector<BonePose> bones;
    std::vector<SlotPose> slots;
    std::vector<uint16_t> drawOrder; // slots from back to front

    // Moves towards `other`: 0 changes nothing, 1 copies it. Angles turn the shorter way. What only one of them shows
    // fades; other values without a middle are copied at once.
    void Blend(const Pose& other, float amount);
};

}
