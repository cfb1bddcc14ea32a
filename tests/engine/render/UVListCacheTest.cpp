/*
 * Cuts triangle meshes to rectangles and checks the area and vertices that remain, as well as the
 * caching of meshes by identity. The cache outlives a test and both tests use identity 1, so each
 * clears it at the end; otherwise the later one would get the earlier grid.
 */
#include "engine/render/UVListCache.h"

#include <gtest/gtest.h>

using namespace Tavrel;

static float AreaOf(const TriClipperTree::Mesh& mesh)
{
    float area = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3)
    {
        const Vector2 a = mesh.positions[mesh.indices[i]];
        area += std::abs((mesh.positions[mesh.indices[i + 1]] - a).Cross(mesh.positions[mesh.indices[i + 2]] - a)) / 2;
    }
    return area;
}

// Squares of size 1, each made of two triangles that share no vertices.
static UVList MakeGrid(uint32_t identity, int size)
{
    UVList list{identity, {}, {}};
    for (int i = 0; i < size * size; ++i)
    {
        const Vector2 corner = {float(i % size), float(i / size)};
        // Must come before the positions are added, while their count is still the number of this
        // square's first vertex. Square 2 gets 8, 9, 10 and 8, 10, 11.
        for (const int step : {0, 1, 2, 0, 2, 3})
            list.indices.push_back(uint16_t(int(list.positions.size()) + step));
        for (const Vector2 step : {Vector2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
            list.positions.push_back(corner + step);
    }
    return list;
}

TEST(UVListCache, CutsMeshesAlongRectangles)
{
    const TriClipperTree& tree = GetUVListCacheData(MakeGrid(1, 10));
    EXPECT_FLOAT_EQ(AreaOf(tree.Clip({0, 0, 10, 10})), 100);
    // 400 vertices go in, and 11 by 11 grid points remain.
    EXPECT_EQ(tree.Clip({0, 0, 10, 10}).positions.size(), 121u); // vertices at the same position are merged
    // The grid ends at y 10, so the height left is 9, not 29.
    EXPECT_NEAR(AreaOf(tree.Clip({2.5f, 1, 7.25f, 30})), 4.75f * 9, 1e-3f);
    for (const Vector2 position : tree.Clip({2.5f, 1, 7.25f, 30}).positions)
        EXPECT_TRUE(position.x >= 2.5f && position.x <= 7.25f && position.y >= 1);
    EXPECT_TRUE(tree.Clip({10, 0, 20, 10}).indices.empty());
    ClearUVListCache();
}

TEST(UVListCache, KeepsTheFirstListOfAnIdentity)
{
    const TriClipperTree& first = GetUVListCacheData(MakeGrid(1, 2));
    EXPECT_EQ(&GetUVListCacheData(MakeGrid(1, 3)), &first);
    EXPECT_NE(&GetUVListCacheData(MakeGrid(2, 3)), &first);
    ClearUVListCache();
}
