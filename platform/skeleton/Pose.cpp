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
        from.rotation += (turn - 360 * std::floor(turn / 360 + 0.5f)) * amount;
    }
    for (size_t i = 0; i < slots.size(); ++i)
    {
        Colour& from = slots[i].colour;
        const Colour& to = other.slots[i].colour;
        mix(from.red, to.red);
        mix(from.green, to.green);
        mix(from.blue, to.blue);
        mix(from.alpha, to.alpha);
        slots[i].look = other.slots[i].look;
    }
    drawOrder = other.drawOrder;
}

}
