#pragma once

#include "engine/core/Delegate.h"
#include "engine/render/BatchTexture.h"
#include "engine/render/EffectPropertyValues.h"
#include "engine/render/IndexList.h"
#include "engine/render/RenderStateSnapshot.h"

namespace Tavrel
{
class VertBatch;

// Everything for one draw call
struct VertBatchItem
{
    SmartPtr<Texture2D> texture;
    SmartPtr<EffectPropertyValues> effect;
    BlendMode blendMode = BlendMode::Alpha;
    int sortKey = 0;
    bool isLines = false;
    IndexList indices;         // into the batch's vertices
    uint32_t firstIndex = 0;   // in the batch's index list
    Delegate<void()> callback; // called instead of drawing indices
};

// Triangles whose order doesn't matter, except for their sort keys. Those with the same texture, effect, blending and
// key become one draw, even if others came between them.
class VertBatchLayer
{
public:
    VertBatchLayer(VertBatch& owner, int layerIndex) : batch(owner), index(layerIndex) {}

    // Triangles have three vertices each, fans start with the common one, lines have two each. Geometry is dropped if
    // the batch is full.
    void AddTriangles(std::span<const Vertex> vertices, const BatchTexture* texture,
                      EffectPropertyValues* effect = nullptr, const Matrix44* transform = nullptr,
                      BlendMode blendMode = BlendMode::OfTexture, int sortKey = 0);
    void AddTriangleFan(std::span<const Vertex> vertices, const BatchTexture* texture,
                        EffectPropertyValues* effect = nullptr, const Matrix44* transform = nullptr,
                        BlendMode blendMode = BlendMode::OfTexture, int sortKey = 0);
    void AddQuadCorners(std::span<const Vertex> vertices, const BatchTexture* texture, // four for each quad
                        EffectPropertyValues* effect = nullptr, const Matrix44* transform = nullptr,
                        BlendMode blendMode = BlendMode::OfTexture, int sortKey = 0);
    void AddLines(std::span<const Vertex> vertices, const Matrix44* transform = nullptr, int sortKey = 0);
    void AddCallback(Delegate<void()> callback); // called when its turn comes

    bool IsEmpty() const { return itemCount == 0; }
    int GetItemCount() const { return int(itemCount); }
    const VertBatchItem& GetItem(int itemIndex) const { return *items[size_t(itemIndex)]; } // in order of creation
    void ClearItems();

    void Draw(bool clearAfterwards);

private:
    friend class VertBatch;

    // How geometry is drawn
    struct Look
    {
        Texture2D* texture;
        EffectPropertyValues* effect;
        BlendMode blendMode;
        int sortKey;
        bool isLines;

        Look(const BatchTexture* texture, EffectPropertyValues* effect, BlendMode blendMode, int sortKey,
             bool isLines = false);
    };

    VertBatchItem& NewItem();
    VertBatchItem& FindItem(const Look& look);
    // Copies the vertices into the batch and makes room for their indices in the right item. Returns the first vertex's
    // number and where to write the indices, or null if the batch is full.
    std::pair<int, uint16_t*> Place(std::span<const Vertex> vertices, const Look& look, const Rectangle& textureArea,
                                    const Matrix44* transform, size_t indexCount);
    void SortItems();
    void Encode(const VertBatchItem& item, const RenderStateSnapshot& state) const;

    VertBatch& batch;
    int index;
    std::vector<std::unique_ptr<VertBatchItem>> items; // beyond the count: cleared ones for later frames
    size_t itemCount = 0;
    std::vector<const VertBatchItem*> sorted;
};
}
