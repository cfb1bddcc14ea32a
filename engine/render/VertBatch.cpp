#include "engine/render/VertBatch.h"

#include "engine/render/MetalRenderer.h"

#include <algorithm>
#include <cstring>

namespace Tavrel
{
VertBatch::VertBatch(int maxVertices)
    : vertices(new Vertex[size_t(std::min(maxVertices, MostVertices))]), capacity(std::min(maxVertices, MostVertices))
{
}

void VertBatch::SetLayerCount(int count)
{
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
    peakVertices = std::max(peakVertices, usedVertices);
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

void VertBatch::PrepareForDraw()
{
    MetalRenderer& metal = MetalRenderer::instance();
    const uint64_t frame = metal.getFrameNumber();
    const bool isLasting = uploadedInFrame == Lasting;
    if (!isDirty && (isLasting || uploadedInFrame == frame))
        return;

    if (isDirty)
    {
        indices.Clear();
        for (int i = 0; i < layerCount; ++i)
            for (size_t k = 0; k < layers[size_t(i)]->itemCount; ++k)
            {
                VertBatchItem& item = *layers[size_t(i)]->items[k];
                item.firstIndex = uint32_t(indices.GetSize());
                std::ranges::copy(item.indices.Get(), indices.Extend(item.indices.GetSize()));
            }
    }
    const size_t vertexBytes = size_t(usedVertices) * sizeof(Vertex);
    const size_t indexBytes = indices.GetSize() * sizeof(uint16_t);
    if (indexBytes == 0)
        return;

    if (isDirty)
    {
        vertexRange = metal.newBufferWithBytes(vertices.get(), vertexBytes);
        indexRange = metal.newBufferWithBytes(indices.Get().data(), indexBytes);
        uploadedInFrame = frame;
    }
    else
    {
        // What outlasted one frame is likely to stay, so it gets memory of its own.
        vertexRange = {metal.device()->NewBuffer(std::as_bytes(std::span(vertices.get(), size_t(usedVertices))))};
        indexRange = {metal.device()->NewBuffer(std::as_bytes(indices.Get()))};
        uploadedInFrame = Lasting;
    }
    isDirty = false;
}

void VertBatch::Paint(Colour colour)
{
    for (int i = 0; i < usedVertices; ++i)
        vertices[size_t(i)].colour = colour.ToFloats();
    isDirty = true;
}
}
