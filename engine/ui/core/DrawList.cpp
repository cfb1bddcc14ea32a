#include "engine/ui/core/DrawList.h"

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

void DrawList::Add(std::span<const Vertex> added, const DrawStyle& style, bool isFan)
{
    if (added.size() < 3)
        return;
    if (!isFan && !pieces.empty() && !pieces.back().isFan && !pieces.back().callback && pieces.back().style == style)
        pieces.back().vertexCount += uint32_t(added.size());
    else
        pieces.push_back({style, uint32_t(vertices.size()), uint32_t(added.size()), isFan, {}});
    vertices.insert(vertices.end(), added.begin(), added.end());
}

void DrawList::AddFan(std::span<const Vertex> outline, const DrawStyle& style) { Add(outline, style, true); }

void DrawList::AddTriangles(std::span<const Vertex> triangles, const DrawStyle& style)
{
    Add(triangles.first(triangles.size() / 3 * 3), style, false);
}

void DrawList::AddCallback(Delegate<void()> draw) { pieces.emplace_back().callback = std::move(draw); }

void DrawList::Clear()
{
    vertices.clear();
    pieces.clear();
}
}
