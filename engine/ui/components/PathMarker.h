#pragma once

#include "engine/core/Vector.h"

namespace Tavrel
{
// A point of a path's curve.
struct PathSample
{
    Vector2 point;      // in the path's coordinates
    float distance = 0; // along the curve from its start
    float position = 0; // fraction of the path's length, 0 to 1
};

// Base of the children that shape a path. The path stores their position on its curve here.
class PathMarker
{
public:
    const PathSample& GetPathSample() const { return sample; }
    void SetPathSample(const PathSample& newSample) { sample = newSample; }
    float GetPathFraction() const { return sample.position; }

private:
    PathSample sample;
};
}
