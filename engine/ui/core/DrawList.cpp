/*
 * Collects drawings as one array of vertices plus a list of pieces, which name a range of it with
 * its style and shape. The methods that add vertices go through Add, which makes room and either
 * lengthens the last piece or starts new ones; a callback becomes a piece without vertices. Draw
 * passes the pieces on in their order, with their index as the sort key.
 */
#include "engine/ui/core/DrawList.h"

#include "engine/render/VertBatch.h"

#include <algorithm>

namespace Tavrel
{
std::array<Vertex, 4> MakeQuad(const Rectangle& place, const Rectangle& texture)
{
    std::array<Vertex, 4> corners;
    const auto set = [](Vertex& corner, float x, float y, float u, float v)
    {
        corner.position = {x, y, 0};
        corner.texCoords = {u, v};
    };
    set(corners[0], place.left, place.top, texture.left, texture.top);
    set(corners[1], place.right, place.top, texture.right, texture.top);
    set(corners[2], place.right, place.bottom, texture.right, texture.bottom);
    set(corners[3], place.left, place.bottom, texture.left, texture.bottom);
    return corners;
}

// The returned span points into the vertex array, so it must be filled before anything else is
// added or the list is cleared. Fewer than three vertices add nothing and give an empty span.
std::span<Vertex> DrawList::Add(size_t count, const DrawStyle& style, Shape shape)
{
    // Divisible by 3 and by 4, so a cut between pieces never goes through a triangle or a quad. A
    // limit of 100 vertices, for example, would give 96.
    constexpr size_t Largest = VertBatch::MaxVertices / 12 * 12; // whole triangles or quads that fit into a batch

    if (count < 3)
        return {};
    Piece* last = pieces.empty() ? nullptr : &pieces.back();
    // The last piece can simply grow, because its vertices end where the new ones begin. Fans stay
    // apart, as two joined outlines would be read as one, and a callback keeps the drawings before
    // and after it separate.
    const bool continuesLast = last && shape != Shape::Fan && last->shape == shape && !last->callback &&
                               last->style == style && last->vertexCount + count <= Largest;
    if (continuesLast)
        last->vertexCount += uint32_t(count);
    else
        for (size_t done = 0; done < count; done += Largest)
            pieces.push_back(
                {style, uint32_t(vertices.size() + done), uint32_t(std::min(count - done, Largest)), shape, {}});
    // The array grows only after the pieces are recorded, because their first vertex is computed
    // from the old size.
    vertices.resize(vertices.size() + count);
    return std::span(vertices).last(count);
}

void DrawList::AddFan(std::span<const Vertex> outline, const DrawStyle& style)
{
    // Four corners in order around an outline already form a quad, so they can join a neighbouring
    // piece of quads.
    const std::span<Vertex> added = Add(outline.size(), style, outline.size() == 4 ? Shape::Quads : Shape::Fan);
    std::copy_n(outline.begin(), added.size(), added.begin());
}

void DrawList::AddTriangles(std::span<const Vertex> triangles, const DrawStyle& style)
{
    // Vertices left over after the last whole triangle are dropped: of 8, the first 6 are used.
    const std::span<Vertex> added = Add(triangles.size() / 3 * 3, style, Shape::Triangles);
    std::copy_n(triangles.begin(), added.size(), added.begin());
}

std::span<Vertex> DrawList::AddQuads(size_t count, const DrawStyle& style)
{
    return Add(4 * count, style, Shape::Quads);
}

void DrawList::AddCallback(Delegate<void()> draw)
{
    pieces.emplace_back().callback = std::make_shared<const Delegate<void()>>(std::move(draw));
}

Rectangle DrawList::GetBounds() const
{
    if (vertices.empty())
        return {};
    // Starting from a real vertex instead of zero keeps the origin out of the bounds when nothing
    // is drawn there.
    Vector3 low = vertices[0].position;
    Vector3 high = low;
    for (const Vertex& vertex : vertices)
    {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y), 0};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y), 0};
    }
    return {low.x, low.y, high.x, high.y};
}

void DrawList::Clear()
{
    vertices.clear();
    pieces.clear();
}

void DrawList::Piece::AddTo(VertBatchLayer& layer, std::span<const Vertex> vertices, int sortKey) const
{
    const BatchTexture texture(style.texture);
    const BatchTexture* shown = style.texture ? &texture : nullptr;
    const auto add = shape == Shape::Triangles ? &VertBatchLayer::AddTriangles
                     : shape == Shape::Quads   ? &VertBatchLayer::AddQuadCorners
                                               : &VertBatchLayer::AddTriangleFan;
    (layer.*add)(vertices, shown, style.effect.Get(), nullptr, style.blend, sortKey);
}

void DrawList::Draw() const
{
    VertBatch batch(std::min(int(vertices.size()), VertBatch::MaxVertices));
    batch.SetLayerCount(1);
    VertBatchLayer& layer = *batch.GetLayer(0);
    for (size_t i = 0; i < pieces.size(); ++i)
        pieces[i].AddTo(layer, GetVertices(pieces[i]), int(i));
    layer.Draw(true);
}
}
