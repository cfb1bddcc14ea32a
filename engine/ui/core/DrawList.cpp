#include "engine/ui/core/DrawList.h"

namespace Tavrel
{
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
