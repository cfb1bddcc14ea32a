/*
 * Moves a pose towards another one by a share from 0 to 1. Both must have the same bones and
 * slots, as they are matched by index.
 */
#include "platform/skeleton/Pose.h"

#include <cmath>

namespace Skeletal
{

void Pose::Blend(const Pose& other, float amount)
{
    const auto mix = [amount](float& from, float to) { from += (to - from) * amount; };
    for (size_t i = 0; i < bones.size(); ++i)
    {
        BonePose& from = bones[i];
        const BonePose& to = other.bones[i];
        mix(from.x, to.x);
        mix(from.y, to.y);
        mix(from.scaleX, to.scaleX);
        mix(from.scaleY, to.scaleY);
        const float turn = to.rotation - from.rotation;
        // Turns the shorter way: from 350 to 10 degrees, -340 becomes 20.
        from.rotation += (turn - 360 * std::floor(turn / 360 + 0.5f)) * amount;
    }
    for (size_t i = 0; i < slots.size(); ++i)
    {
        SlotPose& from = slots[i];
        SlotPose to = other.slots[i];
        // What wasn't visible fades in from nothing.
        if (from.look < 0)
            from.colour.alpha = 0;
        // What disappears keeps its look while it fades out, until the amount is 1.
        if (to.look < 0 && amount < 1)
            to = {{to.colour.red, to.colour.green, to.colour.blue, 0}, from.look};
        mix(from.colour.red, to.colour.red);
        mix(from.colour.green, to.colour.green);
        mix(from.colour.blue, to.colour.blue);
        mix(from.colour.alpha, to.colour.alpha);
        from.look = to.look;
    }
    // An order can't be mixed, so it changes at once.
    drawOrder = other.drawOrder;
}

}
