/*
 * Groups geometry into items that need one draw call each, and draws them in the order of their
 * sort keys. The methods that add geometry hand their vertices to Place, which copies them into
 * the batch's shared array and reserves indices in a fitting item. They then write the indices,
 * which count from the start of the whole array, not of the item. Draw sorts the items, encodes
 * them one after the other and runs callbacks when their turn comes. Cleared items stay allocated
 * and are used again.
 */
#include "engine/render/VertBatchLayer.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/RenderState.h"
#include "engine/render/VertBatch.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
Colour DebugColourOf(int layer)
{
    static constexpr std::array<Colour, 17> Palette = {
        Colour::FromBytes(255, 0, 0),     Colour::FromBytes(0, 255, 0),     Colour::FromBytes(255, 255, 255),
        Colour::FromBytes(0, 0, 255),     Colour::FromBytes(255, 255, 0),   Colour::FromBytes(0, 255, 255),
        Colour::FromBytes(255, 0, 255),   Colour::FromBytes(0, 100, 100),   Colour::FromBytes(64, 12, 200),
        Colour::FromBytes(255, 128, 128), Colour::FromBytes(128, 255, 128), Colour::FromBytes(128, 128, 255),
        Colour::FromBytes(255, 255, 128), Colour::FromBytes(128, 255, 255), Colour::FromBytes(255, 128, 255),
        Colour::FromBytes(128, 255, 64),  Colour::FromBytes(64, 128, 255)};
    // Colours repeat after 17 layers: layer 17 is red again, like layer 0.
    return Palette[size_t(layer) % Palette.size()];
}

// Without a texture the area is the whole unit square, which leaves texture coordinates as they
// are.
const Rectangle& AreaOf(const BatchTexture* texture)
{
    static constexpr Rectangle Whole{0, 0, 1, 1};
    return texture ? texture->GetRegion().coordinates : Whole;
}

// Two null pointers are equal and can share, but geometry with an effect never joins geometry
// without one.
bool CanShareDraw(const EffectPropertyValues* a, const EffectPropertyValues* b)
{
    return a == b || (a && b && a->CanShareDrawWith(*b));
}
}

VertBatchItem& VertBatchLayer::NewItem()
{
    // Items beyond the count have been reset by ClearItems, so they can be handed out without
    // further preparation.
    if (itemCount == items.size())
        items.push_back(std::make_unique<VertBatchItem>());
    return *items[itemCount++];
}

// Replaces OfTexture by Alpha at once, so that FindItem compares the blending that is really used,
// and geometry added with either value can end up in the same item.
VertBatchLayer::Look::Look(const BatchTexture* batchTexture, EffectPropertyValues* effect, BlendMode blendMode,
                           int sortKey, bool isLines)
    : texture(batchTexture ? batchTexture->GetTexture() : nullptr), effect(effect),
      blendMode(blendMode == BlendMode::OfTexture ? BlendMode::Alpha : blendMode), sortKey(sortKey), isLines(isLines)
{
}

// Searches backwards through all items, past callbacks too. Geometry added after a callback can
// therefore join an item created before it, and is then drawn before the callback. Different sort
// keys prevent this. A shared item keeps the effect of the geometry that created it.
VertBatchItem& VertBatchLayer::FindItem(const Look& look)
{
    // Usually geometry continues the latest item.
    for (size_t i = itemCount; i-- > 0;)
    {
        VertBatchItem& item = *items[i];
        if (item.texture == look.texture && item.blendMode == look.blendMode && item.isLines == look.isLines &&
            item.sortKey == look.sortKey && !item.callback && CanShareDraw(item.effect.Get(), look.effect))
            return item;
    }
    VertBatchItem& item = NewItem();
    item.texture = look.texture;
    item.effect = look.effect;
    item.blendMode = look.blendMode;
    item.sortKey = look.sortKey;
    item.isLines = look.isLines;
    return item;
}

std::pair<int, uint16_t*> VertBatchLayer::Place(std::span<const Vertex> vertices, const Look& look,
                                                const Rectangle& textureArea, const Matrix44* transform,
                                                size_t indexCount)
{
    // Checked before FindItem, so that dropped geometry doesn't leave an empty item behind.
    if (indexCount == 0 || !batch.HasRoomFor(int(vertices.size())))
        return {0, nullptr};

    VertBatchItem& item = FindItem(look);
    // Has to be read before TakeVertices, which moves the count past the new vertices.
    const int first = batch.GetUsedVertices();
    const Vector2 start = textureArea.Position();
    const Vector2 size = textureArea.Size();
    Vertex* copy = batch.TakeVertices(int(vertices.size()));
    std::ranges::copy(vertices, copy);
    // Maps coordinates from 0 to 1 into the texture's region: with a start of 0.5 and a size of
    // 0.25, 0 becomes 0.5 and 1 becomes 0.75.
    for (size_t i = 0; i < vertices.size(); ++i)
        copy[i].texCoords = start + size * vertices[i].texCoords;
    if (transform)
        for (size_t i = 0; i < vertices.size(); ++i)
            copy[i].position = transform->TransformPoint(vertices[i].position);
    // The effect writes last, into the batch's copy, so neither the copying nor the transform can
    // overwrite its values. The caller's vertices stay unchanged.
    if (look.effect)
        look.effect->WriteTo(std::span(copy, vertices.size()));
    // The caller must fill all the reserved indices, as they already count as part of the item.
    return {first, item.indices.Extend(indexCount)};
}

void VertBatchLayer::AddTriangles(std::span<const Vertex> vertices, const BatchTexture* texture,
                                  EffectPropertyValues* effect, const Matrix44* transform, BlendMode blendMode,
                                  int sortKey)
{
    // Rounds down to whole triangles: 7 vertices give 6 indices. The seventh vertex is still
    // copied and takes up room, but nothing refers to it.
    const size_t indexCount = vertices.size() / 3 * 3;
    auto [vertex, next] =
        Place(vertices, {texture, effect, blendMode, sortKey}, AreaOf(texture), transform, indexCount);
    // Swaps the second and third corner, which reverses the winding: a triangle that starts at
    // vertex 9 becomes 9, 11, 10. If Place returns null, start and end are both null and the loop
    // doesn't run.
    for (const uint16_t* end = next + (next ? indexCount : 0); next != end; vertex += 3)
    {
        *next++ = uint16_t(vertex);
        *next++ = uint16_t(vertex + 2);
        *next++ = uint16_t(vertex + 1);
    }
}

void VertBatchLayer::AddTriangleFan(std::span<const Vertex> vertices, const BatchTexture* texture,
                                    EffectPropertyValues* effect, const Matrix44* transform, BlendMode blendMode,
                                    int sortKey)
{
    // Fewer than three vertices are handled separately, because the unsigned subtraction would
    // wrap around. Five vertices make three triangles and 9 indices.
    const size_t indexCount = vertices.size() < 3 ? 0 : (vertices.size() - 2) * 3;
    auto [first, next] = Place(vertices, {texture, effect, blendMode, sortKey}, AreaOf(texture), transform, indexCount);
    // With a first vertex of 10 and five vertices, the triangles are 10 11 12, 10 12 13 and 10 13
    // 14. Unlike in AddTriangles, the corners keep their order.
    int vertex = first + 1;
    for (const uint16_t* end = next + (next ? indexCount : 0); next != end; ++vertex)
    {
        *next++ = uint16_t(first);
        *next++ = uint16_t(vertex);
        *next++ = uint16_t(vertex + 1);
    }
}

void VertBatchLayer::AddQuadCorners(std::span<const Vertex> vertices, const BatchTexture* texture,
                                    EffectPropertyValues* effect, const Matrix44* transform, BlendMode blendMode,
                                    int sortKey)
{
    const size_t indexCount = vertices.size() / 4 * 6;
    auto [vertex, next] =
        Place(vertices, {texture, effect, blendMode, sortKey}, AreaOf(texture), transform, indexCount);
    // Splits each quad along the diagonal from its first to its third corner: vertices 4 to 7
    // become 4 5 6 and 4 6 7. The corners must therefore go around the quad, not row by row.
    for (const uint16_t* end = next + (next ? indexCount : 0); next != end; vertex += 4)
        for (const int corner : {0, 1, 2, 0, 2, 3})
            *next++ = uint16_t(vertex + corner);
}

void VertBatchLayer::AddLines(std::span<const Vertex> vertices, const Matrix44* transform, int sortKey)
{
    // An odd vertex at the end gets no index, so 5 vertices make two lines.
    const size_t indexCount = vertices.size() / 2 * 2;
    auto [vertex, next] =
        Place(vertices, {nullptr, nullptr, BlendMode::Alpha, sortKey, true}, AreaOf(nullptr), transform, indexCount);
    for (const uint16_t* end = next + (next ? indexCount : 0); next != end; ++vertex)
        *next++ = uint16_t(vertex);
}

// Always takes a new item, whose sort key stays 0. The callback thus runs after items with
// negative keys and before those with positive ones.
void VertBatchLayer::AddCallback(Delegate<void()> callback)
{
    VertBatchItem& item = NewItem();
    item.callback = std::move(callback);
}

void VertBatchLayer::ClearItems()
{
    for (size_t i = 0; i < itemCount; ++i)
    {
        // Resetting the item lets go of its texture, effect and callback. The index list is moved
        // out before and back afterwards, so that the reset doesn't discard it.
        VertBatchItem& item = *items[i];
        IndexList indices = std::move(item.indices);
        indices.Clear();
        item = {};
        item.indices = std::move(indices);
    }
    itemCount = 0;
}

void VertBatchLayer::SortItems()
{
    sorted.clear();
    for (size_t i = 0; i < itemCount; ++i)
    {
        // There are few items, mostly in order: insertion sort is fast and keeps the order of equal ones.
        const VertBatchItem* item = items[i].get();
        // The upper bound lies behind equal keys, so items added with keys 0, 5 and 0 are drawn as
        // first, third, second.
        const auto place =
            std::upper_bound(sorted.begin(), sorted.end(), item,
                             [](const VertBatchItem* a, const VertBatchItem* b) { return a->sortKey < b->sortKey; });
        sorted.insert(place, item);
    }
}

void VertBatchLayer::Draw(bool clearAfterwards)
{
    if (itemCount == 0)
        return;
    IRenderer& renderer = GetRenderer();
    renderer.SetDisplayColour(ColourWhite);
    SortItems();
    // Paints the vertices of the whole batch, not just this layer's. That marks the batch as
    // changed, so the data is uploaded again with this colour before the layer's first draw.
    if (batch.hasLayerColouring)
        batch.Paint(DebugColourOf(index));
    if (!MetalRenderer::instance().getCurrentRenderCommandEncoder())
        return;

    MetalShaderManager& shaders = MetalShaderManager::GetInstance();
    // Taken once, so that all items are encoded with the same state. Callbacks may change the
    // shader manager's state, which is why it is restored after each of them.
    const RenderStateSnapshot state = shaders.GetUniformSnapshot();
    for (const VertBatchItem* item : sorted)
    {
        if (!item->callback)
        {
            Encode(*item, state);
            continue;
        }
        renderer.Set2DDefaults();
        item->callback();
        shaders.RestoreSnapshot(state);
    }
    renderer.Set2DDefaults();
    if (clearAfterwards)
        ClearItems();
}

void VertBatchLayer::Encode(const VertBatchItem& item, const RenderStateSnapshot& state) const
{
    const std::shared_ptr<Gpu::Texture> texture = item.texture ? item.texture->GetGpuTexture() : nullptr;
    const bool isPictureMissing = item.texture && !texture; // would be a white box
    if (item.indices.GetSize() == 0 || isPictureMissing)
        return;
    // May replace both buffers and sets each item's first index, so it has to run before any of
    // these are used below.
    batch.PrepareForDraw();
    MetalRenderer& metal = MetalRenderer::instance();
    Gpu::RenderEncoder& encoder = *metal.getCurrentRenderCommandEncoder();

    MetalShaderProgram* program =
        item.effect ? item.effect->GetEffect().GetShader().GetProgram()
                    : MetalShaderManager::GetInstance().GetProgram(texture ? MetalShaderManager::TexturedProgram
                                                                           : MetalShaderManager::UntexturedProgram);
    const std::shared_ptr<Gpu::Pipeline> pipeline =
        program ? metal.getRenderPipeline(nullptr, *program, BlendKeyOf(item.blendMode)) : nullptr;
    if (!pipeline)
        return;

    // The program's values must be complete before SetUniforms hands them to the encoder; the
    // effect adds its own after the standard ones.
    program->WriteStandardUniforms(state);
    if (item.effect)
        item.effect->WriteTo(program->GetUniformBlock());
    SetUniforms(encoder, *program);
    SetDepthState(encoder, state.isDepthTested, state.isDepthWritten, state.depthFunction);
    SetCulling(encoder, state.cullMode);

    if (item.texture)
        encoder.SetFragmentSampler(
            metal.getSamplerDescriptor(item.texture->GetMinFilter(), item.texture->GetMagFilter(),
                                       item.texture->GetHorizontalWrap(), item.texture->GetVerticalWrap()));
    if (item.effect)
        item.effect->BindTextures(encoder, texture);
    else
        encoder.SetFragmentTexture(texture, 0);

    encoder.SetPipeline(pipeline);
    encoder.SetVertexBuffer(batch.vertexRange.buffer, batch.vertexRange.offset);
    // The offset is in bytes and an index has two: an item whose first index is 18 starts 36 bytes
    // into the range.
    encoder.DrawIndexed(item.isLines ? Gpu::Primitive::Lines : Gpu::Primitive::Triangles,
                        uint32_t(item.indices.GetSize()), batch.indexRange.buffer,
                        batch.indexRange.offset + size_t(item.firstIndex) * 2);
}
}
