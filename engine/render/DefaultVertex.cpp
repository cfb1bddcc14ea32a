/*
 * Describes the interface's vertex for the GPU, once, on the first call.
 */
#include "engine/render/DefaultVertex.h"

namespace Tavrel
{
const VertexLayout& DefaultVertex::GetLayout()
{
    // Offsets must match the members: three floats put uv at byte 12. The shaders see extra as
    // IN_normal.
    static const auto* layout =
        new VertexLayout{{GetVertexAttributeIndex("IN_position"), 3, VertexAttribute::Float, 0},
                         {GetVertexAttributeIndex("IN_uv"), 2, VertexAttribute::Float, 12},
                         {GetVertexAttributeIndex("IN_vertexcolour"), 4, VertexAttribute::Float, 20},
                         {GetVertexAttributeIndex("IN_normal"), 3, VertexAttribute::Float, 36}};
    return *layout;
}
}
