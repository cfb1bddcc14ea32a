/*
 * Packs pictures into one page with a binary tree of rectangles, copies their pixels into a memory
 * block and makes the page's texture from it. AddImage finds a leaf through Insert, CopyPixels
 * writes the pixels, and newArea gathers the changed part until GetTexture reports it to the
 * source and loads the texture. LoadNodes and Save turn the tree into records that name children
 * by index, followed by the keys. GetTexture and Find lock the atlas's mutex themselves, while
 * AddImage and Close change the same state without locking.
 */
#include "engine/render/TextureAtlasPage.h"

#include "engine/core/BinaryWriter.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureLibrary.h"

#include <cstring>

namespace Tavrel
{
namespace
{
// Six sizes and positions, four texture coordinates, four metrics, the index, two paddings and two
// children: 19 values of 4 bytes. It must change together with LoadNodes and Save.
constexpr size_t NodeSize = 76; // in a file
// 8 bytes for the key's first part and 4 for its second.
constexpr size_t KeySize = 12;
}

TextureRegion AtlasNode::GetRegion() const
{
    return {page ? page->GetTexture() : nullptr, {u0, v0, u1, v1}, int(width), int(height)};
}

TextureAtlasPage::TextureAtlasPage(TextureAtlas& atlas, uint32_t width, uint32_t height)
    : atlas(atlas), width(width), height(height)
{
    // The root covers the whole page and must stay at index 0, where AddImage starts its search.
    NewNode(0, 0, width, height);
}

SmartPtr<Texture2D> TextureAtlasPage::GetTexture()
{
    const MutexLock lock(atlas.mutex);
    // As long as the page is still the picture of a file, the library supplies the texture and the
    // page's own one isn't touched.
    if (!imageFile.IsEmpty())
        return GetTextureLibrary().GetTexture(
            imageFile, {.hasMipMaps = !atlas.hasNoMipMaps, .downScale = int(atlas.scaleDivisor)});
    // During an update the caller gets the texture as it was, possibly null. newArea is kept, so
    // the first call after the update reports everything at once.
    if (!source || atlas.isUpdating)
        return texture;
    if (!texture)
        texture = iPhone::Texture2D_iPhone::Create(source, atlas.hasNoMipMaps, RescaleMode::Scale, false);
    pin = {};
    // The exchange empties newArea, so each change is reported once.
    if (const IntRectangle area = std::exchange(newArea, {}); !area.IsEmpty())
        source->NotifyRegionChanged(area);
    texture->Load();
    return texture;
}

const AtlasNode* TextureAtlasPage::Find(const AtlasKey& key) const
{
    const MutexLock lock(atlas.mutex);
    const auto found = entries.find(key);
    return found == entries.end() ? nullptr : found->second;
}

AtlasNode* TextureAtlasPage::NewNode(uint32_t x, uint32_t y, uint32_t right, uint32_t bottom)
{
    auto node = std::make_unique<AtlasNode>();
    node->x = x;
    node->y = y;
    node->right = right;
    node->bottom = bottom;
    // Upper limits for what still fits below this node. Width and height are tracked apart and may
    // come from different leaves, so passing both limits doesn't promise a place.
    node->widestRest = right - x;
    node->highestRest = bottom - y;
    node->page = this;
    node->index = uint32_t(nodes.size());
    // The vector holds pointers, so nodes keep their address when it grows; entries, children and
    // callers rely on that.
    nodes.push_back(std::move(node));
    return nodes.back().get();
}

// Searches depth first and returns the leaf that now has exactly the requested size, or null. Only
// leaves take pictures; a node with children just passes the request on.
AtlasNode* TextureAtlasPage::Insert(AtlasNode* node, uint32_t nodeWidth, uint32_t nodeHeight)
{
    if (nodeWidth > node->widestRest || nodeHeight > node->highestRest)
        return nullptr;
    if (node->firstChild)
    {
        AtlasNode* placed = Insert(node->firstChild, nodeWidth, nodeHeight);
        if (!placed)
            placed = Insert(node->secondChild, nodeWidth, nodeHeight);
        // Limits are refreshed on the way back up, so later searches skip full branches at the
        // first test. A node that was just split keeps its old, larger limits until the next
        // search passes through it.
        node->widestRest = std::max(node->firstChild->widestRest, node->secondChild->widestRest);
        node->highestRest = std::max(node->firstChild->highestRest, node->secondChild->highestRest);
        return placed;
    }
    const uint32_t freeWidth = node->right - node->x;
    const uint32_t freeHeight = node->bottom - node->y;
    if (node->HoldsImage() || freeWidth < nodeWidth || freeHeight < nodeHeight)
        return nullptr;
    if (freeWidth == nodeWidth && freeHeight == nodeHeight)
    {
        node->widestRest = node->highestRest = 0;
        return node;
    }

    // Splits so that the larger rest stays in one piece.
    if (freeHeight - nodeHeight < freeWidth - nodeWidth)
    {
        // For 30x40 in a free 100x50, 10 rows are left over but 70 columns, so it is cut into
        // 30x50 and 70x50. The call below then cuts the 30x50 part into 30x40 and 30x10, and the
        // next one fits exactly.
        node->firstChild = NewNode(node->x, node->y, node->x + nodeWidth, node->bottom);
        node->secondChild = NewNode(node->x + nodeWidth, node->y, node->right, node->bottom);
    }
    else
    {
        node->firstChild = NewNode(node->x, node->y, node->right, node->y + nodeHeight);
        node->secondChild = NewNode(node->x, node->y + nodeHeight, node->right, node->bottom);
    }
    return Insert(node->firstChild, nodeWidth, nodeHeight);
}

AtlasNode* TextureAtlasPage::AddImage(std::span<const std::byte> pixels, uint32_t imageWidth, uint32_t imageHeight,
                                      const AtlasKey& key, uint32_t padding)
{
    // A picture as wide or high as the page gets no padding in that direction, or it could never
    // fit: 512 with a padding of 2 would need 516.
    const uint32_t padX = imageWidth == width ? 0 : padding;
    const uint32_t padY = imageHeight == height ? 0 : padding;
    if (isClosed || imageWidth + 2 * padX > width || imageHeight + 2 * padY > height)
        return nullptr;
    AtlasNode* node = Insert(nodes[0].get(), imageWidth + 2 * padX, imageHeight + 2 * padY);
    if (!node)
        return nullptr;

    node->key = key;
    node->width = imageWidth;
    node->height = imageHeight;
    node->padX = float(padX);
    node->padY = float(padY);
    // The coordinates leave out the padding. On a page 256 wide, a node at 10 with padding 2 and a
    // picture 64 wide gets 12/256 to 76/256.
    node->u0 = float(node->x + padX) / float(width);
    node->v0 = float(node->y + padY) / float(height);
    node->u1 = node->u0 + float(imageWidth) / float(width);
    node->v1 = node->v0 + float(imageHeight) / float(height);
    // If the key is already there, Find keeps returning the earlier node, though the caller gets
    // the new one.
    entries.try_emplace(key, node);
    CopyPixels(pixels, *node);
    const IntRectangle area{int(node->x), int(node->y), int(node->right), int(node->bottom)};
    newArea = newArea.IsEmpty() ? area : newArea.Union(area);
    return node;
}

void TextureAtlasPage::PinPixels()
{
    // The block is created with the first picture, so a page that never gets one needs no pixel
    // memory.
    if (!source)
    {
        TextureDescriptor descriptor;
        descriptor.pixelFormat = atlas.GetPixelFormat();
        descriptor.width = uint16_t(width);
        descriptor.height = uint16_t(height);
        descriptor.nominalWidth = width;
        descriptor.nominalHeight = height;
        source = MakeSmart<MemoryBlockTextureSource>(descriptor);
    }
    // Within an update the pin of the previous picture is still held and is used again.
    if (pin)
        return;
    source->PageIn();
    pin = MemoryBlockTextureSource::Pin(source);
}

// Repeats the picture's edge around it, so that filtering never mixes in a neighbour.
void TextureAtlasPage::CopyPixels(std::span<const std::byte> from, const AtlasNode& node)
{
    PinPixels();
    imageFile.Clear(); // the file no longer matches the page
    const size_t pixel = atlas.GetPixelFormat().BytesPerPixel();
    const std::span<std::byte> to = pin.GetPixels();
    // The edge is repeated by one pixel however wide the padding is, and only with padding on both
    // axes, because without it the extra pixels would land outside the node.
    const int border = node.padX > 0 && node.padY > 0 ? 1 : 0;
    const size_t left = (node.x + size_t(node.padX)) * pixel;
    const size_t rowSize = node.width * pixel;
    if (to.size() >= pixel * width * height)
        for (int y = -border; y < int(node.height) + border; ++y)
        {
            // Clamping repeats the first and last row. With a height of 4 and a border, y runs
            // from -1 to 4 and reads rows 0, 0, 1, 2, 3, 3, which fills the corners too.
            const std::byte* source = &from[size_t(std::clamp(y, 0, int(node.height) - 1)) * rowSize];
            std::byte* target = &to[size_t(int(node.y) + int(node.padY) + y) * width * pixel + left];
            std::memcpy(target, source, rowSize);
            if (border)
            {
                std::memcpy(target - pixel, source, pixel);
                std::memcpy(target + rowSize, source + rowSize - pixel, pixel);
            }
        }
    if (!atlas.isUpdating)
        pin = {};
}

void TextureAtlasPage::Close()
{
    isClosed = true;
    // The pin is given up before the source pages its pixels out.
    pin = {};
    if (source)
        source->PageOut();
}

void TextureAtlasPage::SetSource(SmartPtr<TextureSource> picture)
{
    // The texture belongs to the old picture; GetTexture makes a new one when it is next asked.
    texture.Reset();
    pin = {};
    if (source)
        source->SetBacking(std::move(picture));
    else if (picture)
        source = MakeSmart<MemoryBlockTextureSource>(std::move(picture));
}

bool TextureAtlasPage::LoadNodes(BinaryReader& reader, uint32_t scaleDivisor)
{
    const uint32_t count = reader.ReadCount(NodeSize);
    if (count == 0)
        return false;
    nodes.clear();
    // All nodes exist before the first record is read, since a record may name children that come
    // later in the file.
    while (nodes.size() < count)
        NewNode(0, 0, 0, 0);
    std::vector<bool> hasParent(count);
    hasParent[0] = true; // nothing contains the whole page
    for (uint32_t i = 0; i < count; ++i)
    {
        AtlasNode read;
        // Sizes and positions shrink with the picture, rounding down: 130 with a divisor of 4
        // gives 32. The texture coordinates are fractions of the page and stay as they are.
        for (uint32_t* value : {&read.width, &read.height, &read.x, &read.y, &read.right, &read.bottom})
            *value = reader.ReadU32() / scaleDivisor;
        for (float* value : {&read.u0, &read.v0, &read.u1, &read.v1})
            *value = reader.ReadFloat();
        for (size_t metric = 0; metric < 4; ++metric)
            read.metrics[metric] = reader.ReadFloat();
        const uint32_t index = reader.ReadU32();
        read.padX = reader.ReadFloat();
        read.padY = reader.ReadFloat();
        const int32_t first = reader.ReadS32();
        const int32_t second = reader.ReadS32();
        // Compared as 64-bit numbers so that negative children, which mean none, pass the test.
        if (index >= count || first >= int64_t(count) || second >= int64_t(count))
            return false;
        // A node gets both children or neither, because Insert follows the second without a test
        // once there is a first.
        if (first >= 0 && second >= 0)
        {
            // With one parent for each node, no way from the page leads into a circle.
            if (first == second || hasParent[size_t(first)] || hasParent[size_t(second)])
                return false;
            hasParent[size_t(first)] = hasParent[size_t(second)] = true;
            read.firstChild = nodes[size_t(first)].get();
            read.secondChild = nodes[size_t(second)].get();
        }
        read.page = this;
        read.index = index;
        *nodes[index] = read;
    }
    return !reader.HasFailed();
}

bool TextureAtlasPage::Load(BinaryReader& reader, uint32_t scaleDivisor)
{
    if (!LoadNodes(reader, scaleDivisor))
        return false;
    // The smallest entry has 5 bytes: a length byte, an empty key and a 4-byte index.
    const uint32_t count = reader.ReadCount(5);
    for (uint32_t i = 0; i < count; ++i)
    {
        const std::span<const std::byte> bytes = reader.ReadBytes(reader.ReadU8());
        const uint32_t index = reader.ReadU32();
        if (reader.HasFailed() || bytes.size() > KeySize || index >= nodes.size())
            return false;
        // Shorter keys are filled up with zeros, so a key of 8 bytes gets 0 as its second part.
        std::array<std::byte, 16> padded{};
        std::copy(bytes.begin(), bytes.end(), padded.begin());
        AtlasNode& node = *nodes[index];
        std::memcpy(&node.key.first, &padded[0], 8);
        std::memcpy(&node.key.second, &padded[8], 4);
        entries.try_emplace(node.key, &node);
    }
    return true;
}

void TextureAtlasPage::Save(BinaryWriter& writer) const
{
    writer.WriteU32(uint32_t(nodes.size()));
    for (const std::unique_ptr<AtlasNode>& node : nodes)
    {
        for (const uint32_t value : {node->width, node->height, node->x, node->y, node->right, node->bottom})
            writer.WriteU32(value);
        for (const float value : {node->u0, node->v0, node->u1, node->v1})
            writer.WriteFloat(value);
        for (size_t metric = 0; metric < 4; ++metric)
            writer.WriteFloat(node->metrics[metric]);
        writer.WriteU32(node->index);
        writer.WriteFloat(node->padX);
        writer.WriteFloat(node->padY);
        // -1 stands for no child, which LoadNodes recognizes by its sign.
        writer.WriteS32(node->firstChild ? int32_t(node->firstChild->index) : -1);
        writer.WriteS32(node->secondChild ? int32_t(node->secondChild->index) : -1);
    }
    writer.WriteU32(uint32_t(entries.size()));
    // Going through the nodes instead of the map gives a stable order by index. A node whose key
    // belongs to an earlier one is left out.
    for (const std::unique_ptr<AtlasNode>& node : nodes)
        if (node->HoldsImage() && Find(node->key) == node.get())
        {
            writer.WriteU8(KeySize);
            writer.WriteBytes(std::as_bytes(std::span(&node->key.first, 1)));
            writer.WriteU32(node->key.second);
            writer.WriteU32(node->index);
        }
}
}
