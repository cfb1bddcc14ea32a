#pragma once

#include "engine/core/Matrix44.h"
#include "engine/core/Rectangle.h"

namespace Tavrel
{
// A projection that shows a rectangle, in pixels from the top left corner, and depths from -1 to 1000.
inline Matrix44 MakeScreenProjection(const Rectangle& shown)
{
    constexpr float Depth = 1001;
    Matrix44 projection = Matrix44::Scale({2 / shown.Width(), -2 / shown.Height(), 1 / Depth});
    projection.m[12] = -1 - 2 * shown.left / shown.Width();
    projection.m[13] = 1 + 2 * shown.top / shown.Height();
    projection.m[14] = 1 / Depth;
    return projection;
}
}
