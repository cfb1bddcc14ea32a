#pragma once

#include "engine/render/FrameBufferPool.h"
#include "engine/render/VertBatchLayer.h"

namespace Tavrel
{
// Collects the interface's triangles in one list of vertices, in layers that are drawn one after the other. Clearing it
// keeps the memory, so refilling it every frame allocates nothing.
class VertBatch final : public DeviceResource
{
public:
    static constexpr int MaxVertices = 65536; // indices have 16 bits

    explicit VertBatch(int maxVertices);

    void SetLayerCount(int count);
    int GetLayerCount() const { return layerCount; }
    VertBatchLayer* GetLayer(int index) const // null beyond the last layer
    {
        return index >= 0 && index < layerCount ? layers[size_t(index)].get() : nullptr;
    }

    void Clear(); // keeps the layers
    bool HasRoomFor(int vertexCount) const { return vertexCount <= capacity - usedVertices; }
    bool HasCapacityFor(int vertexCount) const { return vertexCount <= capacity; }
    int GetUsedVertices() const { return usedVertices; }

    // Replaces vertices that a layer has added, beginning with this one; texture and blending stay the same.
    void ReplaceVertices(int first, std::span<const Vertex> newVertices, const EffectPropertyValues* effect);

    // Moves vertices, beginning with this one, to the positions of the others plus the distance.
    void MoveVertices(int first, std::span<const Vertex> others, Vector2 distance);

    void ReleaseDeviceObjects() override;
    void RestoreDeviceObjects() override {} // the next draw does it

    void SetLayerColouring(bool isOn) { hasLayerColouring = isOn; } // paints each layer in its own colour

private:
    friend class VertBatchLayer;

    Vertex* TakeVertices(int count); // the caller has checked that there is room
    void PrepareForDraw();           // uploads vertices and indices if necessary
    void JoinIndices();
    void Paint(Colour colour);

    std::vector<std::unique_ptr<VertBatchLayer>> layers; // can be more than layerCount, for reuse
    int layerCount = 0;

    std::unique_ptr<Vertex[]> vertices;
    int capacity;
    int usedVertices = 0;
    bool hasLayerColouring = false;

    // On the GPU
    static constexpr uint64_t Lasting = ~uint64_t(0);
    static constexpr int FramesUntilLasting = 8; // then unchanged data gets its own memory
    bool isDirty = true;
    int unchangedFrames = 0;
    uint64_t uploadedInFrame = 0; // the frame whose memory it uses, or Lasting
    BufferRange vertexRange;
    BufferRange indexRange;
    IndexList indices; // indices of all items
};
}
