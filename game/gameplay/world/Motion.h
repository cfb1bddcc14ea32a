#pragma once

#include "engine/core/Vector.h"

#include <utility>

namespace Tavrel
{
// How far something has moved in the last step. Frames between two steps take back a part of that, so that slow motion
// and fast displays are smooth.
class Motion
{
public:
    void Note(Vector2 newPlace, int steps) // after these steps
    {
        constexpr float Farthest = 40; // beyond, it has been put somewhere else
        const Vector2 movement = (newPlace - std::exchange(place, newPlace)) / float(steps);
        perStep = movement.Length() < Farthest ? movement : Vector2::Zero;
    }
    Vector2 Get() const { return perStep; }

private:
    Vector2 place{1e9f, 0};
    Vector2 perStep;
};
}
