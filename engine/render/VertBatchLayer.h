#pragma once

#include "engine/core/Delegate.h"
#include "engine/render/BatchTexture.h"
#include "engine/render/EffectPropertyValues.h"
#include "engine/render/IndexList.h"
#include "engine/render/RenderStateSnapshot.h"

namespace Tavrel
{
class VertBatch;

// Everything that one draw call needs.
struct VertBatchItem
{
    SmartPtr<Texture2D> texture;
    SmartPtr<EffectPropertyValues> effect;
    BlendMode blendMode = BlendMode::Alpha;
    int sortKey = 0;
    bool isLines = false;
    IndexList indices;         // into the batch's vertices
    uint32_t firstIndex = 0;   // in the batch's list of all indices
    Delegate<void()> callback; // draws in place of the indices

    uint64_t lookNumber = 0;           // of the look that it was made for
    bool hasMultipliedColours = false; // by their alpha, as those of a render target
};

// Triangles that may be drawn in any order but that of their sort keys. Those with the same texture, effect, blending
// and key are one draw, whatever came between them.
class VertBatchLayer
{
public:
    VertBatchLayer(VertBatch& owner, int layerIndex) : batch(owner), index(layerIndex) {}

    // Geometry that the batch has no room for is left out. Three vertices a triangle, a fan around the first one, or
    // two vertices a line.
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
    // Room for many quads at once, which the caller fills: four vertices each, one after the other around it, with
    // texture coordinates of the whole texture. Empty when there is no room for all of them.
    std::span<Vertex> AddQuads(int count, const BatchTexture* texture, BlendMode blendMode = BlendMode::OfTexture,
                               int sortKey = 0);
    void AddCallback(Delegate<void()> callback); // draws by itself when its turn comes

    bool IsEmpty() const { return itemCount == 0; }
    int GetItemCount() const { return int(itemCount); }
    const VertBatchItem& GetItem(int itemIndex) const { return *items[size_t(itemIndex)]; } // as they were made
    void ClearItems();

    void Draw(bool clearAfterwards);

private:
    friend class VertBatch;

    // How geometry is drawn. It is compared for every quad of a frame, so all but the pointers lies in one number.
    struct Look
    {
        Texture2D* texture;
        EffectPropertyValues* effect;
        uint64_t number;

        Look(const BatchTexture* texture, EffectPropertyValues* effect, BlendMode blendMode, int sortKey,
             bool isLines = false);
        BlendMode GetBlendMode() const { return BlendMode(number & 0xFF); }
        bool IsLines() const { return number >> 8 & 1; }
        int GetSortKey() const { return int(number >> 32); }
    };

    VertBatchItem& NewItem();
    VertBatchItem& FindItem(const Look& look);
    // Copies the vertices into the batch, and makes room for their indices in the item that shall draw them. Answers
    // the first vertex's number and where the indices go, or no place when the batch is full.
    std::pair<int, uint16_t*> Place(std::span<const Vertex> vertices, const Look& look, const Rectangle& textureArea,
                                    const Matrix44* transform, size_t indexCount);
    void SortItems();
    void Encode(const VertBatchItem& item, const RenderStateSnapshot& state) const;

    VertBatch& batch;
    int index;
    std::vector<std::unique_ptr<VertBatchItem>> items; // beyond the count lie cleared ones for later frames
    size_t itemCount = 0;
    std::vector<const VertBatchItem*> sorted;
};
}
