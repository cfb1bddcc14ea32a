/*
 * Clips a triangle mesh to a rectangle with the help of a bounding box tree. The constructor
 * cleans up the indices, and Build sorts the triangles so that each node covers one contiguous
 * range of them. Clip then walks the nodes from the root: it skips those outside, copies the range
 * of those inside, and cuts triangles one by one in leaves that cross the border. The tree isn't
 * changed after construction; the state of a clipping is in its own Cut.
 */
#include "engine/render/TriClipperTree.h"

#include <algorithm>
#include <map>

namespace Tavrel
{
namespace
{
constexpr size_t MaxTrianglesInLeaf = 8;

struct ByPosition
{
    bool operator()(Vector2 a, Vector2 b) const { return a.x < b.x || (a.x == b.x && a.y < b.y); }
};

// The union grows beyond outer if inner sticks out anywhere.
bool Covers(const Rectangle& outer, const Rectangle& inner) { return outer.Union(inner) == outer; }

// Cuts off the part beyond one edge, where the coordinate times `sign` exceeds the limit.
void CutOff(std::vector<Vector2>& outline, int axis, float sign, float limit)
{
    std::vector<Vector2> rest;
    // Walks the edges of the closed outline, the last one leading back to the first point. An
    // empty outline stays empty.
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const Vector2 from = outline[i];
        const Vector2 to = outline[(i + 1) % outline.size()];
        // Positive inside, 0 on the limit. For a lower limit, sign is -1: with limit 2 and
        // coordinate 5, (2 - 5) * -1 = 3.
        const float fromInside = (limit - from[axis]) * sign;
        const float toInside = (limit - to[axis]) * sign;
        if (fromInside >= 0)
            rest.push_back(from);
        // Both comparisons are strict, since a point on the limit has been kept already and would
        // appear twice. From 2 to 10 with limit 6, the values are 4 and -4, so the crossing is at
        // 4 / 8 of the way.
        if ((fromInside > 0 && toInside < 0) || (fromInside < 0 && toInside > 0))
            rest.push_back(from + (to - from) * (fromInside / (fromInside - toInside)));
    }
    outline = std::move(rest);
}
}

TriClipperTree::TriClipperTree(std::span<const Vector2> meshPositions, std::span<const uint16_t> meshIndices)
    : positions(meshPositions.begin(), meshPositions.end())
{
    // Vertices at the same position are merged into the last of them, so if 1 and 4 coincide,
    // triangles use 4. Clipped meshes then need fewer vertices.
    std::map<Vector2, uint16_t, ByPosition> lastIndex;
    for (size_t i = 0; i < positions.size(); ++i)
        lastIndex[positions[i]] = uint16_t(i);

    std::vector<Triangle> triangles;
    for (size_t i = 0; i + 3 <= meshIndices.size(); i += 3)
    {
        const auto corners = meshIndices.subspan(i, 3);
        // Checked before the indices are used to look up positions. One bad index drops the whole
        // triangle.
        const bool isWhole = std::ranges::all_of(corners, [this](uint16_t index) { return index < positions.size(); });
        if (!isWhole)
            continue;
        Triangle triangle;
        std::ranges::transform(corners, triangle.begin(), [&](uint16_t index) { return lastIndex[positions[index]]; });
        triangles.push_back(triangle);
    }
    if (!triangles.empty())
        Build(triangles, 0);
    // Has to follow Build, which reorders the triangles: the nodes' ranges refer to the new order.
    for (const Triangle& triangle : triangles)
        indices.insert(indices.end(), triangle.begin(), triangle.end());
}

TriClipperTree::Triangle TriClipperTree::GetTriangle(size_t number) const
{
    return {indices[3 * number], indices[3 * number + 1], indices[3 * number + 2]};
}

Rectangle TriClipperTree::BoundsOf(const Triangle& triangle) const
{
    const Vector2 a = positions[triangle[0]];
    const Vector2 b = positions[triangle[1]];
    const Vector2 c = positions[triangle[2]];
    return {std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y}), std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y})};
}

// Splits the triangles in two halves, along the longer side of their bounds.
void TriClipperTree::Build(std::span<Triangle> triangles, size_t first)
{
    // Needs at least one triangle. The halves below have some too, because a split starts with
    // more than 8.
    Rectangle bounds = BoundsOf(triangles[0]);
    for (const Triangle& triangle : triangles)
        bounds = bounds.Union(BoundsOf(triangle));
    // An index rather than a reference, because the recursive calls append nodes and can move the
    // vector's contents.
    const size_t node = nodes.size();
    nodes.push_back({bounds, uint32_t(first), uint32_t(triangles.size()), 0});
    if (triangles.size() <= MaxTrianglesInLeaf)
        return;

    const int axis = bounds.Width() >= bounds.Height() ? 0 : 1;
    const size_t half = triangles.size() / 2;
    const auto middle = triangles.begin() + std::ptrdiff_t(half);
    // Puts the lower centres in the first half without a full sort. Splitting by count keeps the
    // tree shallow even if the centres coincide: 20 triangles give 10 and 10, then four leaves of
    // 5.
    std::nth_element(triangles.begin(), middle, triangles.end(),
                     [this, axis](const Triangle& a, const Triangle& b)
                     { return BoundsOf(a).Centre()[axis] < BoundsOf(b).Centre()[axis]; });
    Build(triangles.first(half), first);
    // Known only now that the first half's whole subtree has been appended. In the example of 20
    // triangles, the root is node 0 and its second child node 4. No child can be node 0, which
    // leaves 0 free to mark leaves.
    nodes[node].secondChild = uint32_t(nodes.size());
    Build(triangles.subspan(half), first + half);
}

// One clipping to a rectangle, with the resulting mesh
class TriClipperTree::Cut
{
public:
    Cut(const TriClipperTree& cutTree, const Rectangle& cutArea)
        : tree(cutTree), area(cutArea), numbers(tree.positions.size(), None)
    {
    }

    void Visit(size_t number)
    {
        const Node& node = tree.nodes[number];
        if (node.bounds.Intersection(area).IsEmpty())
            return;
        const bool isInside = Covers(area, node.bounds);
        // A node that lies inside isn't descended into, since its range includes the triangles of
        // its children.
        if (node.secondChild != 0 && !isInside)
        {
            Visit(number + 1);
            Visit(node.secondChild);
            return;
        }
        for (size_t i = node.first; i < node.first + node.count; ++i)
        {
            const Triangle triangle = tree.GetTriangle(i);
            if (isInside || Covers(area, tree.BoundsOf(triangle)))
                Keep(triangle);
            else
                Shorten(triangle);
        }
    }

    Mesh result;

private:
    static constexpr int None = -1;

    void Keep(const Triangle& triangle)
    {
        for (const uint16_t corner : triangle)
        {
            // The first use of a vertex copies it to the result, and later triangles reuse its
            // number.
            if (numbers[corner] == None)
                numbers[corner] = AddPosition(tree.positions[corner]);
            result.indices.push_back(uint16_t(numbers[corner]));
        }
    }

    void Shorten(const Triangle& triangle)
    {
        // Cuts the triangle at the four sides in turn. The outline stays convex, and each cut adds
        // at most one corner, so there are at most 7.
        std::vector<Vector2> outline;
        for (const uint16_t corner : triangle)
            outline.push_back(tree.positions[corner]);
        CutOff(outline, 0, -1, area.left);
        CutOff(outline, 0, 1, area.right);
        CutOff(outline, 1, -1, area.top);
        CutOff(outline, 1, 1, area.bottom);
        // Nothing with an area is left, as when only a corner touches the rectangle.
        if (outline.size() < 3)
            return;
        const int first = AddPosition(outline[0]);
        for (size_t i = 1; i < outline.size(); ++i)
            AddPosition(outline[i]);
        // A fan around the first corner, which works because the outline is convex. Five corners
        // give 0 1 2, 0 2 3 and 0 3 4, each plus first.
        for (int i = 1; i + 1 < int(outline.size()); ++i)
            for (const int corner : {first, first + i, first + i + 1})
                result.indices.push_back(uint16_t(corner));
    }

    int AddPosition(Vector2 position)
    {
        result.positions.push_back(position);
        return int(result.positions.size()) - 1;
    }

    const TriClipperTree& tree;
    Rectangle area;
    std::vector<int> numbers; // new numbers of the mesh's vertices
};

TriClipperTree::Mesh TriClipperTree::Clip(const Rectangle& rectangle) const
{
    Cut cut(*this, rectangle);
    // A mesh without usable triangles has no root, and the result is empty.
    if (!nodes.empty())
        cut.Visit(0);
    return std::move(cut.result);
}
}
