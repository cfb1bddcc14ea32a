#include "engine/render/VertBatch.h"

#include "engine/render/MetalRenderer.h"

#include <algorithm>
#include <cstring>

namespace Tavrel
{
VertBatch::VertBatch(int maxVertices)
    : vertices(new DefaultVertex[size_t(std::min(maxVertices, MostVertices))]),
      capacity(std::min(maxVertices, MostVertices))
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

VertBatchLayer* VertBatch::GetLayer(int index) const
{
    return index >= 0 && index < layerCount ? layers[size_t(index)].get() : nullptr;
}

void VertBatch::Clear()
{
    for (int i = 0; i < layerCount; ++i)
        layers[size_t(i)]->ClearItems();
    usedVertices = 0;
    isDirty = true;
}

DefaultVertex* VertBatch::TakeVertices(int count)
{
    DefaultVertex* taken = vertices.get() + usedVertices;
    usedVertices += count;
    peakVertices = std::max(peakVertices, usedVertices);
    isDirty = true;
    return taken;
}

void VertBatch::ReplaceVertices(int first, std::span<const DefaultVertex> newVertices,
                                const EffectPropertyValues* effect)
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
        indices.clear();
        for (int i = 0; i < layerCount; ++i)
            for (size_t k = 0; k < layers[size_t(i)]->itemCount; ++k)
            {
                VertBatchItem& item = *layers[size_t(i)]->items[k];
                item.firstIndex = uint32_t(indices.size());
                indices.insert(indices.end(), item.indices.begin(), item.indices.end());
            }
    }
    const size_t vertexBytes = size_t(usedVertices) * sizeof(DefaultVertex);
    const size_t indexBytes = indices.size() * sizeof(uint16_t);
    if (indexBytes == 0)
        return;

    if (isDirty)
    {
        vertexRange = metal.newBufferWithBytes(vertices.get(), vertexBytes);
        indexRange = metal.newBufferWithBytes(indices.data(), indexBytes);
        uploadedInFrame = frame;
    }
    else
    {
        // What outlasted one frame is likely to stay, so it gets memory of its own.
        vertexRange = {metal.device()->NewBuffer(std::as_bytes(std::span(vertices.get(), size_t(usedVertices))))};
        indexRange = {metal.device()->NewBuffer(std::as_bytes(std::span(indices)))};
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
