#pragma once

#include <cstdint>
#include <vector>

namespace Skeletal
{

struct Colour
{
    float red = 1, green = 1, blue = 1, alpha = 1;
};

// A bone's place in its parent.
struct BonePose
{
    float x = 0, y = 0;
    float rotation = 0;
    float scaleX = 1, scaleY = 1;
};

struct SlotPose
{
    Colour colour;
    int look = -1; // what the slot shows; -1 is nothing
};

// All that animations change.
struct Pose
{
    std::vector<BonePose> bones;
    std::vector<SlotPose> slots;
    std::vector<uint16_t> drawOrder; // slots from back to front

    // Moves towards `other`: 0 leaves this pose, 1 takes the other. What can't be halfway is taken at once. Angles take
    // the shorter way round.
    void Blend(const Pose& other, float amount);
};

}
