#include "engine/render/TextureAtlas.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
constexpr uint32_t PageSize = 64;

SmartPtr<TextureAtlas> MakeAtlas(uint32_t padding = 1)
{
    return MakeSmart<TextureAtlas>(PageSize, PageSize, padding, TextureAtlas::Format::A8);
}

const AtlasNode* Add(TextureAtlas& atlas, uint32_t width, uint32_t height, uint32_t key)
{
    return atlas.AddImage(std::vector<std::byte>(width * height, std::byte(key)), width, height, {key, 0});
}

bool Overlap(const AtlasNode& a, const AtlasNode& b)
{
    return a.page == b.page && a.x < b.right && b.x < a.right && a.y < b.bottom && b.y < a.bottom;
}
}

TEST(TextureAtlas, GrowsByPagesAndKeepsPicturesApart)
{
    const SmartPtr<TextureAtlas> atlas = MakeAtlas();
    std::vector<const AtlasNode*> nodes;
    for (uint32_t key = 1; key <= 100; ++key)
        nodes.push_back(Add(*atlas, 5 + key % 9, 3 + key % 11, key));
    EXPECT_GT(atlas->GetPageCount(), 1u);
    for (size_t i = 0; i < nodes.size(); ++i)
    {
        ASSERT_TRUE(nodes[i]);
        EXPECT_EQ(atlas->Find({i + 1, 0}), nodes[i]);
        for (size_t j = 0; j < i; ++j)
            EXPECT_FALSE(Overlap(*nodes[i], *nodes[j])) << i << " and " << j;
    }
    EXPECT_FALSE(Add(*atlas, PageSize + 1, 1, 101)) << "larger than a page";
    EXPECT_FALSE(atlas->Find({101, 0}));
}

// Filtering reads up to half a pixel beyond the picture's edge.
TEST(TextureAtlas, RepeatsEachPicturesEdge)
{
    const SmartPtr<TextureAtlas> atlas = MakeAtlas();
    Add(*atlas, 4, 4, 10);
    const AtlasNode* node = Add(*atlas, 6, 4, 20);
    const std::unique_ptr<TextureImage> page = atlas->CopyPage(0);
    for (uint32_t y = node->y; y < node->bottom; ++y)
        for (uint32_t x = node->x; x < node->right; ++x)
            EXPECT_EQ(page->GetImage(0, 0)[y * PageSize + x], std::byte{20}) << x << ", " << y;
}

TEST(TextureAtlas, ReadsWhatItWrote)
{
    const SmartPtr<TextureAtlas> atlas = MakeAtlas();
    for (uint32_t key = 1; key <= 20; ++key)
        Add(*atlas, key, 21 - key, key);
    const FileBytes file = atlas->Save(std::vector<AsciiString>(atlas->GetPageCount()));

    const SmartPtr<TextureAtlas> loaded = MakeAtlas(0);
    ASSERT_TRUE(loaded->Load(file, "menu.atlas"));
    for (uint32_t key = 1; key <= 20; ++key)
    {
        const AtlasNode* before = atlas->Find({key, 0});
        const AtlasNode* after = loaded->Find({key, 0});
        ASSERT_TRUE(after) << key;
        EXPECT_EQ(std::tie(before->u0, before->v0, before->u1, before->v1, before->width, before->height),
                  std::tie(after->u0, after->v0, after->u1, after->v1, after->width, after->height));
    }
}
