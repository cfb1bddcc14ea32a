/*
 * Turns posed skeletons into textured triangles and collects them in one shared batch, so that
 * neighbours with the same page and blend mode cost a single draw. DrawSpineInstance culls a
 * figure, builds its transform and walks its slots in draw order; DrawSlot computes, clips and
 * tints the vertices of a slot and passes them to AddSpineVertices. StartTriangles flushes the
 * batch when the new triangles don't match it or don't fit. BeginSpineDrawing discards what is
 * left over, so a frame has to end with FlushSpineBatch or its last triangles are lost.
 */
#include "game/gameplay/skeleton/SpineBatch.h"

#include "engine/render/GeometryBuffers.h"
#include "engine/render/IRenderer.h"

#include <cmath>
#include <cstring>

namespace Tavrel
{
namespace
{
// Indices have 16 bits, so a full batch uses the indices 0 to 65534.
constexpr size_t MaxVertices = 65535;
constexpr size_t MaxIndices = 16384;
constexpr float CullingEdge = 1.2f; // beyond the screen's edge at 1, since bounds come from three poses only

struct PackedColour
{
    uint8_t red = 0, green = 0, blue = 0, alpha = 0;
};

struct SpineVertex
{
    Vector3 position;
    Vector2 uv;
    PackedColour colour;
    PackedColour dark;
};
// Position takes 12 bytes, uv 8 and the two colours 4 each. Vertices are copied to the renderer as
// raw bytes, so padding or a new field would break the offsets in GetVertexLayout.
static_assert(sizeof(SpineVertex) == 28);

struct SpineBatch
{
    std::vector<SpineVertex> vertices;
    std::vector<uint16_t> indices;
    // Not owned. It is read again when the batch is flushed, so the texture has to live until
    // then.
    const SpineTexture* texture = nullptr;
    Skeletal::BlendMode blend = Skeletal::BlendMode::Normal;       // current mode
    Skeletal::BlendMode wantedBlend = Skeletal::BlendMode::Normal; // mode of the slot being drawn
    SmartPtr<ShaderInstance> shader;
    bool isPrepared = false;
    int drawCount = 0;
    std::vector<Skeletal::Point> points; // vertices of the slot being drawn
};

SpineBatch& GetBatch()
{
    static auto& batch = *new SpineBatch; // outlives every figure
    return batch;
}

const VertexLayout& GetVertexLayout()
{
    // The last number of an entry is the byte offset of its field in SpineVertex, and has to
    // change along with that struct.
    static const VertexLayout layout = {{0, 3, VertexAttribute::Float, 0},
                                        {4, 2, VertexAttribute::Float, 12},
                                        {8, 4, VertexAttribute::Byte, 20},
                                        {10, 4, VertexAttribute::Byte, 24}};
    return layout;
}

void Prepare(SpineBatch& batch)
{
    batch.vertices.reserve(MaxVertices);
    batch.indices.reserve(MaxIndices);
    batch.shader = FindOrAddNamedEntry("fast_vertex_unlit");
    batch.isPrepared = true;
}

PackedColour Pack(const Skeletal::Colour& colour)
{
    // Clamps first, because converting a float outside the range of a byte is undefined. The
    // fraction is cut off: 0.5 gives 127.5 and is stored as 127.
    const auto toByte = [](float value) { return uint8_t(std::clamp(value, 0.0f, 1.0f) * 255); };
    return {toByte(colour.red), toByte(colour.green), toByte(colour.blue), toByte(colour.alpha)};
}

Skeletal::Colour operator*(const Skeletal::Colour& a, const Skeletal::Colour& b)
{
    return {a.red * b.red, a.green * b.green, a.blue * b.blue, a.alpha * b.alpha};
}

void Draw(const SpineBatch& batch)
{
    // The caller empties the batch whether or not this succeeds, so triangles without a picture, a
    // shader or buffer space are dropped and not tried again later.
    if (!batch.texture->texture || !batch.shader)
        return;
    const std::span<const std::byte> vertexBytes = std::as_bytes(std::span(batch.vertices));
    const std::span<const std::byte> indexBytes = std::as_bytes(std::span(batch.indices));
    const TransientBuffer vertices = AllocTransientVertices(uint32_t(batch.vertices.size()), GetVertexLayout());
    const TransientBuffer indices = AllocTransientIndices(uint32_t(batch.indices.size()));
    if (!vertices.data || !indices.data)
        return;
    std::memcpy(vertices.data, vertexBytes.data(), vertexBytes.size());
    std::memcpy(indices.data, indexBytes.data(), indexBytes.size());
    batch.texture->texture->Bind(0);
    SetCurrentShader(*batch.shader);
    BindTransientVertices(vertices, GetVertexLayout());
    SetTransientIndices(indices);
    DrawIndexedTriangles(uint32_t(batch.indices.size()));
    Texture2D::Unbind(0);
}

// Prepares the batch for triangles with this texture; false if no batch could hold them.
bool StartTriangles(SpineBatch& batch, size_t vertexCount, size_t indexCount, const SpineTexture& texture)
{
    if (vertexCount > MaxVertices || indexCount > MaxIndices)
        return false;
    // This comes before the texture is set below, since changing the mode flushes the batch and a
    // flush resets the texture.
    if (batch.wantedBlend != batch.blend)
        SetSpineBlendMode(batch.wantedBlend);
    // With 65000 vertices waiting, 600 more would make 65600, so the batch is drawn first and the
    // new ones start at index 0.
    const bool isFull =
        batch.vertices.size() + vertexCount > MaxVertices || batch.indices.size() + indexCount > MaxIndices;
    // Compares the pictures and not the SpineTexture records, so figures with separate records of
    // the same page still share a batch.
    if (isFull || (batch.texture && batch.texture->texture != texture.texture))
        FlushSpineBatch();
    batch.texture = &texture;
    return true;
}

void AddIndices(SpineBatch& batch, std::span<const uint16_t> indices)
{
    // Indices count from the first vertex of their own mesh. With 4 vertices in the batch, 0, 1, 2
    // become 4, 5, 6. This has to run before the mesh's vertices are added, or the base would be
    // too high. StartTriangles has made sure that the sum fits into 16 bits.
    const size_t base = batch.vertices.size();
    for (uint16_t index : indices)
        batch.indices.push_back(uint16_t(base + index));
}

void AddVertex(SpineBatch& batch, const SpineTransform& to, Skeletal::Point place, Skeletal::Point uv,
               PackedColour colour, PackedColour dark)
{
    // Rotates before scaling. The horizontal scale contains the screen's aspect ratio, so the
    // other order would skew a turned figure.
    const float x = (place.x * to.cosine - place.y * to.sine) * to.scale.x + to.translation.x;
    const float y = (place.y * to.cosine + place.x * to.sine) * to.scale.y + to.translation.y;
    batch.vertices.push_back({{x, y, to.depth}, {uv.x, uv.y}, colour, dark});
}

SpineTransform MakeTransform(const SpineInstance& instance, const SpineView& view, float depth)
{
    const float aspect = view.screenSize.x / view.screenSize.y;
    // Half strength already means unchanged: 128 and above give 1, while 64 gives about 0.5. Alpha
    // is not doubled.
    const auto strength = [](uint8_t channel) { return std::min(float(channel) / 255, 0.5f) * 2; };
    SpineTransform transform;
    // On a screen of 2000 by 1000 with a view height of 1000, the aspect is 2 and a scale of 1
    // becomes 1/2000 and 1/1000. A figure 500 to the right of the camera lands at 500 / 2 / 500 =
    // 0.5. The vertical difference is taken the other way round, because y grows downwards in
    // positions and upwards on the screen.
    transform.scale = {instance.scale.x / (view.height * aspect), instance.scale.y / view.height};
    transform.translation = {(instance.position.x - view.camera.x) / aspect / (view.height / 2),
                             (view.camera.y - instance.position.y) / (view.height / 2)};
    transform.tint = {strength(instance.tint.Red()), strength(instance.tint.Green()), strength(instance.tint.Blue()),
                      float(instance.tint.Alpha()) / 255};
    transform.depth = depth;
    if (instance.rotation != 0)
    {
        // With positive scales a positive rotation turns the figure clockwise, and a horizontal
        // flip reverses that. Without rotation, the default sine 0 and cosine 1 stay in place.
        const float angle = instance.flipX ? instance.rotation : -instance.rotation;
        transform.sine = std::sin(angle);
        transform.cosine = std::cos(angle);
    }
    return transform;
}

bool IsOnScreen(const SpineBounds& bounds, const SpineTransform& to)
{
    // Expects positive scales. With a translation of -1.15 and a scale of 0.001, a right edge at
    // -100 lands at -1.25, which is beyond -1.2, so the figure is skipped.
    return to.translation.x + to.scale.x * bounds.minX <= CullingEdge &&
           to.translation.x + to.scale.x * bounds.maxX >= -CullingEdge &&
           to.translation.y + to.scale.y * bounds.minY <= CullingEdge &&
           to.translation.y + to.scale.y * bounds.maxY >= -CullingEdge;
}

void UseDepthTest(bool isOn)
{
    IRenderer& renderer = GetRenderer();
    if (renderer.GetDepthTest() != isOn)
        FlushSpineBatch(); // draws the batch with the old setting
    // All slots of a figure have the same depth, so a later slot has to pass the test against an
    // earlier one at an equal value.
    renderer.SetDepthFunc(Gpu::CompareFunction::LessEqual);
    renderer.SetDepthTest(isOn);
    // Mirroring a figure reverses the winding of its triangles, so culling by winding would make
    // it vanish.
    renderer.SetCullMode(CullMode::None);
}

// The figure's dark tint, which overrides that of its slots; unset if black.
std::optional<Skeletal::Colour> GetLight(Colour darkTint)
{
    if ((darkTint.value & 0xFFFFFF) == 0)
        return std::nullopt;
    return Skeletal::Colour{float(darkTint.Red()) / 255, float(darkTint.Green()) / 255, float(darkTint.Blue()) / 255,
                            1};
}

void DrawSlot(const Skeletal::Skeleton& skeleton, int slot, Skeletal::Clipper& clipper, const SpineTransform& transform,
              const std::optional<Skeletal::Colour>& light)
{
    constexpr Skeletal::Colour NoDark = {0, 0, 0, 0};
    SpineBatch& batch = GetBatch();
    const Skeletal::Slot& data = skeleton.GetData().slots[size_t(slot)];
    const Skeletal::Attachment* attachment = skeleton.GetAttachment(slot);
    // This is only a wish: StartTriangles changes the mode once triangles arrive, so an empty slot
    // doesn't break up the batch.
    batch.wantedBlend = data.blend;
    if (attachment && attachment->kind == Skeletal::Attachment::Kind::Clipping)
        clipper.Start(skeleton, slot, *attachment);
    else if (attachment && attachment->texture)
    {
        // The cast relies on ReadSpineData, which stores SpineTexture pointers in the atlas pages.
        const auto& texture = *static_cast<const SpineTexture*>(attachment->texture);
        const Skeletal::Colour colour = transform.tint * attachment->colour * skeleton.pose.slots[size_t(slot)].colour;
        // The figure's own dark tint comes first, then that of the slot, then none.
        const Skeletal::Colour dark = light.value_or(data.dark.value_or(NoDark));
        // The buffer is reused from slot to slot to save allocations. AddSpineVertices copies the
        // points, so the next slot may overwrite them.
        batch.points.resize(attachment->GetVertexCount());
        skeleton.ComputeVertices(slot, *attachment, batch.points.data());
        if (clipper.IsClipping())
        {
            // Clipping can change the number of vertices and triangles, so the clipper's own lists
            // are used from here on, including its texture coordinates.
            clipper.Clip(batch.points, attachment->pageCoordinates, attachment->triangles);
            AddSpineVertices(clipper.points, clipper.triangles, clipper.coordinates, colour, dark, transform, texture);
        }
        else
            AddSpineVertices(batch.points, attachment->triangles, attachment->pageCoordinates, colour, dark, transform,
                             texture);
    }
    // Reached for empty slots too, so that clipping can end at a slot that shows nothing.
    clipper.End(slot);
}
}

void BeginSpineDrawing()
{
    SpineBatch& batch = GetBatch();
    // Emptied before the blend mode is set below, because that flushes and would otherwise draw
    // leftovers of the previous frame.
    batch.vertices.clear();
    batch.indices.clear();
    batch.texture = nullptr;
    batch.drawCount = 0;
    batch.wantedBlend = Skeletal::BlendMode::Normal;
    GetRenderer().SetBlendEnable(true);
    SetSpineBlendMode(Skeletal::BlendMode::Normal);
}

// Draws with whatever state the renderer has at this moment. Code that changes blending or depth
// has to flush first, or waiting triangles are drawn with the new state.
void FlushSpineBatch()
{
    SpineBatch& batch = GetBatch();
    if (!batch.vertices.empty() && batch.texture)
    {
        Draw(batch);
        ++batch.drawCount;
    }
    batch.vertices.clear();
    batch.indices.clear();
    batch.texture = nullptr;
}

void SetSpineBlendMode(Skeletal::BlendMode mode)
{
    FlushSpineBatch();
    GetBatch().blend = mode;
    // Pages have premultiplied colours. Multiply and screen keep the previous mode.
    if (mode == Skeletal::BlendMode::Normal)
        GetRenderer().SetBlendFuncSeparate(BlendFactor::One, BlendFactor::OneMinusSourceAlpha, BlendFactor::SourceAlpha,
                                           BlendFactor::One);
    else if (mode == Skeletal::BlendMode::Additive)
        GetRenderer().SetBlendFuncSeparate(BlendFactor::One, BlendFactor::One, BlendFactor::SourceAlpha,
                                           BlendFactor::One);
}

void AddSpineVertices(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                      std::span<const Skeletal::Point> coordinates, const Skeletal::Colour& colour,
                      const Skeletal::Colour& dark, const SpineTransform& transform, const SpineTexture& texture)
{
    SpineBatch& batch = GetBatch();
    if (!StartTriangles(batch, positions.size(), indices.size(), texture))
        return;
    AddIndices(batch, indices);
    const PackedColour packed = Pack(colour), packedDark = Pack(dark);
    // There has to be a texture coordinate for each position, as the count is taken from the
    // positions alone.
    for (size_t i = 0; i < positions.size(); ++i)
        AddVertex(batch, transform, positions[i], coordinates[i], packed, packedDark);
}

void AddSpineVerticesPerVertexColour(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                                     std::span<const Skeletal::Point> coordinates,
                                     std::span<const Skeletal::Colour> colours, const Skeletal::Colour& dark,
                                     const SpineTransform& transform, const SpineTexture& texture)
{
    SpineBatch& batch = GetBatch();
    if (!StartTriangles(batch, positions.size(), indices.size(), texture))
        return;
    AddIndices(batch, indices);
    const PackedColour packedDark = Pack(dark);
    for (size_t i = 0; i < positions.size(); ++i)
        AddVertex(batch, transform, positions[i], coordinates[i], Pack(colours[i]), packedDark);
}

void DrawSpineInstance(SpineInstance& instance, const SpineView& view, float depth)
{
    // Comes before the checks below, so attached drawables are rendered even if the figure itself
    // is hidden, transparent or off the screen.
    for (SpineDrawable* drawable : instance.attachedDrawables)
        drawable->Render(view, depth);
    if (!instance.figure || !instance.visible || instance.tint.Alpha() == 0)
        return;
    SpineBatch& batch = GetBatch();
    if (!batch.isPrepared)
        Prepare(batch);
    SpineInstance::Figure& figure = *instance.figure;
    figure.MatchFlips(instance);
    const SpineTransform transform = MakeTransform(instance, view, depth);
    if (!IsOnScreen(*instance.currentBounds, transform))
        return;

    // Done after culling, so a figure that isn't drawn can't cause a flush by its different depth
    // setting.
    UseDepthTest(!view.isOverlay);
    instance.lastDrawnFrame = view.frame;
    const std::optional<Skeletal::Colour> light = GetLight(instance.darkTint);
    for (const uint16_t slot : figure.skeleton.pose.drawOrder)
        if (instance.IsSlotVisible(slot))
            DrawSlot(figure.skeleton, slot, figure.clipper, transform, light);
    // Closes clipping that is still open because its last slot was invisible and skipped above.
    // Otherwise it would reach into the figure's next drawing.
    figure.clipper.End();
}

int GetSpineDrawCount() { return GetBatch().drawCount; }
}
