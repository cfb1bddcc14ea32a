#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/PixelFormat.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Tavrel
{
// Everything about a picture but its pixels
struct TextureDescriptor
{
    PixelFormat pixelFormat;
    uint32_t reserved = 0;
    uint16_t width = 1;
    uint16_t height = 1;
    uint16_t layers = 1;
    uint16_t mipmaps = 1;
    IntRectangle content;      // the part that holds the picture; all 0 or a bottom below 1: all of it
    uint32_t nominalWidth = 1; // before any padding or scaling
    uint32_t nominalHeight = 1;

    int LevelWidth(int level) const { return std::max(1, width >> level); }
    int LevelHeight(int level) const { return std::max(1, height >> level); }
    IntRectangle ContentRectangle() const; // within the image, and never empty
};

TextureDescriptor ReadTextureDescriptor(BinaryReader& reader); // the reader fails if the data ends early

// Pixels with their description; the top row comes first.
class TextureImage
{
public:
    virtual ~TextureImage() = default;

    virtual std::span<const std::byte> GetImage(int layer, int level) const = 0; // empty if there is none

    TextureDescriptor descriptor;
    bool hasFixedSize = false; // scalers ignore it

    // Stored in files
    uint32_t fileWord = 0;
    std::vector<std::array<uint32_t, 2>> filePairs;
    std::vector<uint16_t> fileWords;
};

// An image that owns the pixels of all its layers and levels, in one block.
class AllocatedTextureImage final : public TextureImage
{
public:
    AllocatedTextureImage() = default;
    explicit AllocatedTextureImage(const TextureDescriptor& description) { descriptor = description; }
    AllocatedTextureImage(const PixelFormat& format, int width, int height); // allocated

    void Allocate(); // for what the descriptor says; filled with zeros

    std::span<const std::byte> GetImage(int layer, int level) const override;
    std::span<std::byte> GetPixels(int layer = 0, int level = 0);

private:
    std::vector<std::byte> block;
    std::vector<size_t> offsets; // by layer, then level
    std::vector<size_t> sizes;   // by level
};
}
