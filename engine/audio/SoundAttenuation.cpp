/*
 * Turns a position relative to the listener into a pan and a gain, and announces changed distances
 * to its players.
 */
#include "engine/audio/SoundAttenuation.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float WidestPan = 1.0471967f; // one speaker alone
}

void SoundAttenuation::SetDistances(float fullVolume, float silence)
{
    nearest = fullVolume;
    farthest = silence;
    changed(*this);
}

SoundAttenuation::Result SoundAttenuation::Compute(const Position& position) const
{
    const float distance = std::hypot(position.x, position.y);
    // Avoids a division by zero if both distances are equal. With 1000 and 2000, a distance of
    // 1500 gives a gain of 0.5.
    const float slope = farthest > nearest ? 1.0f / (farthest - nearest) : 1.0f;
    return {WidestPan * std::clamp(position.x / std::max(nearest, 1.0f), -1.0f, 1.0f),
            std::clamp((farthest - distance) * slope, 0.0f, 1.0f)};
}
}
