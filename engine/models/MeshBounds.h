#pragma once

#include "engine/core/Vector.h"

#include <algorithm>

namespace Tavrel
{
// The box around a mesh; while it is empty, min is greater than max.
struct MeshBounds
{
    Vector3 min = Vector3::One * 1.0e9f;
    Vector3 max = Vector3::One * -1.0e9f;

    void Add(Vector3 point)
    {
        min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
    }

    bool operator==(const MeshBounds&) const = default;
};
}
