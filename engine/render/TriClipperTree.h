#pragma once

#include "engine/core/Rectangle.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace Tavrel
{
// A flat mesh that is clipped to many rectangles. A tree of its triangles makes sure that clipping touches only those
// at the edges.
class TriClipperTree
{
public:
    struct Mesh
    {
        std::vector<Vector2> positions;
        std::vector<uint16_t> indices; // three for each triangle
    };

    TriClipperTree(std::span<const Vector2> meshPositions, std::span<const uint16_t> meshIndices);

    Mesh Clip(const Rectangle& rectangle) const; // the part inside

private:
    using Triangle = std::array<uint16_t, 3>;

    struct Node
    {
        Rectangle bounds;
        uint32_t first;       // index of its first triangle
        uint32_t count;       // its own and its children's
        uint32_t secondChild; // 0: a leaf; the first child is the next node
    };

    class Cut;

    Triangle GetTriangle(size_t number) const;
    Rectangle BoundsOf(const Triangle& triangle) const;
    void Build(std::span<Triangle> triangles, size_t first);

    std::vector<Vector2> positions;
    std::vector<uint16_t> indices; // in tree order
    std::vector<Node> nodes;
};
}
