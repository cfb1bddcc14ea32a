/*
 * Turns vertices and indices into GPU buffers, describes the vertex layout to the shaders, and
 * notices when the device has changed. A geometry keeps its indices in main memory too, because
 * the edges are built from them later.
 */
#include "engine/models/ModelGeometry.h"

#include "engine/render/MetalRenderer.h"

#include <algorithm>
#include <cstddef>

namespace Tavrel
{
void ModelVertex::SetColour(Vector4 newColour)
{
    // Adding 0.5 rounds to the nearest step: 0.5 becomes 128. Clamping keeps a value such as 1.2
    // from exceeding a byte.
    for (int i = 0; i < 4; ++i)
        colour[size_t(i)] = uint8_t(std::clamp(newColour[i], 0.0f, 1.0f) * 255 + 0.5f);
}

const VertexLayout& GetModelVertexLayout()
{
    // Made once and never freed, so its address can be used for as long as the program runs.
    static const auto* layout = new VertexLayout{
        {GetVertexAttributeIndex("IN_position"), 3, VertexAttribute::Float, offsetof(ModelVertex, position)},
        {GetVertexAttributeIndex("IN_normal"), 3, VertexAttribute::Float, offsetof(ModelVertex, normal)},
        {GetVertexAttributeIndex("IN_uv"), 2, VertexAttribute::Float, offsetof(ModelVertex, texCoord)},
        {GetVertexAttributeIndex("IN_uv1"), 2, VertexAttribute::Float, offsetof(ModelVertex, lightmapCoord)},
        {GetVertexAttributeIndex("IN_vertexcolour"), 4, VertexAttribute::Byte, offsetof(ModelVertex, colour)},
        {GetVertexAttributeIndex("BoneIndices"), 4, VertexAttribute::Byte, offsetof(ModelVertex, bones)},
        {GetVertexAttributeIndex("BoneWeights"), 4, VertexAttribute::Float, offsetof(ModelVertex, weights)}};
    return *layout;
}

// The members are initialised in the order of their declaration, with indices last, so the buffer
// is filled before newTriangles is moved away.
ModelGeometry::ModelGeometry(std::span<const ModelVertex> newVertices, std::vector<uint16_t> newTriangles)
    : vertices(CreateStaticBuffer(std::as_bytes(newVertices))),
      triangles(CreateStaticBuffer(std::as_bytes(std::span(newTriangles)))), indices(std::move(newTriangles))
{
}

const StaticBuffer& ModelGeometry::GetEdges() const
{
    if (edges)
        return edges;
    std::vector<uint16_t> lines;
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
        lines.insert(lines.end(),
                     {indices[i], indices[i + 1], indices[i + 1], indices[i + 2], indices[i + 2], indices[i]});
    return edges = CreateStaticBuffer(std::as_bytes(std::span(lines)));
}

bool ModelGeometries::IsCurrent()
{
    const std::shared_ptr<Gpu::Device>& present = MetalRenderer::instance().device();
    // Without a device, an expired pointer would equal the null one, so present is tested first.
    if (present && device.lock() == present)
        return true;
    device = present;
    geometries.clear();
    return false;
}
}
