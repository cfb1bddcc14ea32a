#pragma once

#include "engine/render/AtlasNode.h"
#include "engine/render/MemoryBlockTextureSource.h"
#include "engine/render/Texture2D.h"

#include <memory>
#include <unordered_map>

namespace Tavrel
{
class BinaryReader;
class BinaryWriter;
class TextureAtlas;

// One large picture of an atlas, split into parts that fit the small ones. Its atlas does the locking.
class TextureAtlasPage
{
public:
    TextureAtlasPage(TextureAtlas& atlas, uint32_t width, uint32_t height);

    // The texture with everything added so far. Main thread.
    SmartPtr<Texture2D> GetTexture();

    const AtlasNode* Find(const AtlasKey& key) const;
    const AsciiString& GetImageFile() const { return imageFile; } // empty: the page is not a file

private:
    friend class TextureAtlas;

    AtlasNode* AddImage(std::span<const std::byte> pixels, uint32_t imageWidth, uint32_t imageHeight,
                        const AtlasKey& key, uint32_t padding);
    AtlasNode* Insert(AtlasNode* node, uint32_t nodeWidth, uint32_t nodeHeight);
    AtlasNode* NewNode(uint32_t x, uint32_t y, uint32_t right, uint32_t bottom);
    void CopyPixels(std::span<const std::byte> from, const AtlasNode& node);

    bool Load(BinaryReader& reader, uint32_t scaleDivisor);
    bool LoadNodes(BinaryReader& reader, uint32_t scaleDivisor);
    void Save(BinaryWriter& writer) const;

    void SetSource(SmartPtr<TextureSource> picture);
    void PinPixels();
    void Close(); // no more additions; moves the pixels to a file

    TextureAtlas& atlas;
    uint32_t width;
    uint32_t height;
    std::vector<std::unique_ptr<AtlasNode>> nodes; // by index; the first is the whole page
    std::unordered_map<AtlasKey, AtlasNode*> entries;
    SmartPtr<MemoryBlockTextureSource> source;
    MemoryBlockTextureSource::Pin pin; // while pictures are added
    SmartPtr<Texture2D> texture;
    IntRectangle newArea; // what the texture lacks
    bool isClosed = false;
    AsciiString imageFile; // its texture is shown until something is added; empty: the page has its own
};
}
