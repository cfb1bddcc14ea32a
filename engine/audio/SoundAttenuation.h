#pragma once

#include "engine/core/Event.h"
#include "engine/core/SmartPtr.h"

namespace Tavrel
{
// Makes the sounds that share it fainter with their distance from the listener, and places them between the speakers.
class SoundAttenuation : public RefCountedBase
{
public:
    struct Position // from the listener
    {
        float x = 0.0f;
        float y = 0.0f;
    };
    struct Result
    {
        float pan; // radians, to the left below 0
        float gain;
    };

    void SetDistances(float fullVolume, float silence); // full up to the first, nothing from the second on
    Result Compute(const Position& position) const;

    Event<SoundAttenuation&> changed; // players follow it

private:
    float nearest = 1000.0f;
    float farthest = 2000.0f;
};
}
