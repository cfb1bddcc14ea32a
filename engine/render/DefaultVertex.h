#pragma once

#include "engine/core/Vector.h"
#include "engine/render/VertexLayout.h"

namespace Tavrel
{
// The vertex of the interface's batches.
struct DefaultVertex
{
    Vector3 position;
    Vector2 uv;
    Vector4 colour{255, 255, 255, 255}; // red, green, blue, alpha; 0 to 255
    Vector3 extra{};                    // free for effects

    static const VertexLayout& GetLayout();
};
static_assert(sizeof(DefaultVertex) == 48);
}
