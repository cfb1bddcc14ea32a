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

std::span<Vertex> DrawList::Add(size_t count, const DrawStyle& style, bool isFan)
{
    if (count < 3)
        return {};
    if (!isFan && !pieces.empty() && !pieces.back().isFan && !pieces.back().callback && pieces.back().style == style)
        pieces.back().vertexCount += uint32_t(count);
    else
        pieces.push_back({style, uint32_t(vertices.size()), uint32_t(count), isFan, {}});
    vertices.resize(vertices.size() + count);
    return std::span(vertices).last(count);
}

void DrawList::AddFan(std::span<const Vertex> outline, const DrawStyle& style)
{
    const std::span<Vertex> added = Add(outline.size(), style, true);
    std::copy_n(outline.begin(), added.size(), added.begin());
}

void DrawList::AddTriangles(std::span<const Vertex> triangles, const DrawStyle& style)
{
    const std::span<Vertex> added = AddTriangles(triangles.size() / 3, style);
    std::copy_n(triangles.begin(), added.size(), added.begin());
}

std::span<Vertex> DrawList::AddTriangles(size_t count, const DrawStyle& style) { return Add(3 * count, style, false); }

void DrawList::AddCallback(Delegate<void()> draw) { pieces.emplace_back().callback = std::move(draw); }

void DrawList::Clear()
{
    vertices.clear();
    pieces.clear();
}

void DrawList::Draw() const
{
    VertBatch batch(std::min(int(vertices.size()), VertBatch::MostVertices));
    batch.SetLayerCount(1);
    VertBatchLayer& layer = *batch.GetLayer(0);
    for (size_t i = 0; i < pieces.size(); ++i)
    {
        const Piece& piece = pieces[i];
        const BatchTexture texture(piece.style.texture);
        const BatchTexture* shown = piece.style.texture ? &texture : nullptr;
        const auto add = piece.isFan ? &VertBatchLayer::AddTriangleFan : &VertBatchLayer::AddTriangles;
        (layer.*add)(GetVertices(piece), shown, piece.style.effect.Get(), nullptr, piece.style.blend, int(i));
    }
    layer.Draw(true);
}
}
