/*
 * Holds one array of vertices that layers fill from front to back, and turns it into GPU buffers
 * once a layer is drawn. The layers own the indices; these are joined into a single list here, so
 * that all layers draw from the same two buffers. Changing vertices sets the dirty flag, and the
 * next PrepareForDraw then joins and uploads again. Without changes it reuses what it has
 * uploaded.
 */
#include "engine/render/VertBatch.h"

#include "engine/render/MetalRenderer.h"

#include <algorithm>

namespace Tavrel
{
// With at most 65536 vertices the highest vertex number is 65535, the largest that a 16-bit index
// can hold.
VertBatch::VertBatch(int maxVertices)
    : DeviceResource(0), vertices(new Vertex[size_t(std::min(maxVertices, MaxVertices))]),
      capacity(std::min(maxVertices, MaxVertices))
{
}

void VertBatch::SetLayerCount(int count)
{
    // Layers beyond the new count keep their objects for a later increase, so they have to be
    // emptied now.
    for (int i = count; i < layerCount; ++i)
        layers[size_t(i)]->ClearItems();
    while (int(layers.size()) < count)
        layers.push_back(std::make_unique<VertBatchLayer>(*this, int(layers.size())));
    layerCount = count;
}

void VertBatch::Clear()
{
    for (int i = 0; i < layerCount; ++i)
        layers[size_t(i)]->ClearItems();
    usedVertices = 0;
    isDirty = true;
}

Vertex* VertBatch::TakeVertices(int count)
{
    Vertex* taken = vertices.get() + usedVertices;
    usedVertices += count;
    isDirty = true;
    return taken;
}

void VertBatch::ReplaceVertices(int first, std::span<const Vertex> newVertices, const EffectPropertyValues* effect)
{
    std::copy(newVertices.begin(), newVertices.end(), vertices.get() + first);
    if (effect)
        effect->WriteTo(std::span(vertices.get() + first, newVertices.size()));
    isDirty = true;
}

void VertBatch::MoveVertices(int first, std::span<const Vertex> others, Vector2 distance)
{
    Vertex* moved = vertices.get() + first;
    for (const Vertex& other : others)
    {
        moved->position.x = other.position.x + distance.x;
        moved->position.y = other.position.y + distance.y;
        ++moved;
    }
    isDirty = true;
}

void VertBatch::ReleaseDeviceObjects()
{
    vertexRange = {};
    indexRange = {};
    isDirty = true;
}

void VertBatch::PrepareForDraw()
{
    const uint64_t frame = MetalRenderer::instance().getFrameNumber();
    // Layers drawn later in the same frame stop here, unless vertices have changed in between.
    if (!isDirty && (uploadedInFrame == Lasting || uploadedInFrame == frame))
        return;
    if (isDirty)
        JoinIndices();
    if (indices.GetSize() == 0)
        return;

    // If data changes in frame 100 and is drawn in every frame, the count is 0 in frame 100, 1 in
    // frame 101 and 8 in frame 108, which then makes the lasting buffers.
    unchangedFrames = isDirty ? 0 : unchangedFrames + 1;
    isDirty = false;
    const std::span<const std::byte> vertexBytes = std::as_bytes(std::span(vertices.get(), size_t(usedVertices)));
    if (unchangedFrames < FramesUntilLasting)
    {
        vertexRange = MetalRenderer::instance().newBufferWithBytes(vertexBytes);
        indexRange = MetalRenderer::instance().newBufferWithBytes(std::as_bytes(indices.Get()));
        uploadedInFrame = frame;
        return;
    }
    Gpu::Device& device = *MetalRenderer::instance().device();
    vertexRange = {device.NewBuffer(vertexBytes)};
    indexRange = {device.NewBuffer(std::as_bytes(indices.Get()))};
    uploadedInFrame = Lasting;
}

void VertBatch::JoinIndices()
{
    indices.Clear();
    for (int i = 0; i < layerCount; ++i)
        for (size_t k = 0; k < layers[size_t(i)]->itemCount; ++k)
        {
            VertBatchItem& item = *layers[size_t(i)]->items[k];
            // Counted in indices, not bytes: after items with 6 and 12 indices the next one starts
            // at 18.
            item.firstIndex = uint32_t(indices.GetSize());
            const std::span<const uint16_t> own = item.indices.Get();
            std::copy(own.begin(), own.end(), indices.Extend(own.size()));
        }
}

void VertBatch::Paint(Colour colour)
{
    for (int i = 0; i < usedVertices; ++i)
        vertices[size_t(i)].colour = colour.ToFloats();
    isDirty = true;
}
}
