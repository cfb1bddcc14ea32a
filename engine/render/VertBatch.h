#pragma once

#include "engine/render/FrameBufferPool.h"
#include "engine/render/VertBatchLayer.h"

namespace Tavrel
{
// Collects the triangles of the interface in one list of vertices, sorted into layers that are drawn one by one.
// Clearing it keeps all its memory, so filling it every frame allocates nothing.
class VertBatch final : public DeviceResource
{
public:
    static constexpr int MostVertices = 65536; // indices have 16 bits

    explicit VertBatch(int maxVertices);

    void SetLayerCount(int count);
    int GetLayerCount() const { return layerCount; }
    VertBatchLayer* GetLayer(int index) const // none from the layer count on
    {
        return index >= 0 && index < layerCount ? layers[size_t(index)].get() : nullptr;
    }

    void Clear(); // the layers stay
    bool HasRoomFor(int vertexCount) const { return vertexCount <= capacity - usedVertices; }
    bool HasCapacityFor(int vertexCount) const { return vertexCount <= capacity; }
    int GetUsedVertices() const { return usedVertices; }
    int GetPeakVertices() const { return peakVertices; }

    // Exchanges vertices that a layer has placed from this one on; how they are drawn stays.
    void ReplaceVertices(int first, std::span<const Vertex> newVertices, const EffectPropertyValues* effect);

    // Gives them the places of others that lie at this distance from where they shall be.
    void MoveVertices(int first, std::span<const Vertex> others, Vector2 distance);

    void ReleaseDeviceObjects() override;
    void RestoreDeviceObjects() override {} // the next draw does

    void SetLayerColouring(bool isOn) { hasLayerColouring = isOn; } // paints each layer in a colour of its own

private:
    friend class VertBatchLayer;

    Vertex* TakeVertices(int count); // the caller has asked for the room
    void PrepareForDraw();           // brings vertices and indices to the GPU when they aren't there
    void JoinIndices();
    void Paint(Colour colour);

    std::vector<std::unique_ptr<VertBatchLayer>> layers; // more than layerCount when there were more before
    int layerCount = 0;

    std::unique_ptr<Vertex[]> vertices;
    int capacity;
    int usedVertices = 0;
    int peakVertices = 0;
    bool hasLayerColouring = false;

    // On the GPU
    static constexpr uint64_t Lasting = ~uint64_t(0);
    static constexpr int FramesUntilLasting = 8; // what didn't change for so long gets memory of its own
    bool isDirty = true;
    int unchangedFrames = 0;
    uint64_t uploadedInFrame = 0; // the frame whose memory it lies in, or Lasting
    BufferRange vertexRange;
    BufferRange indexRange;
    IndexList indices; // of all items
};
}
