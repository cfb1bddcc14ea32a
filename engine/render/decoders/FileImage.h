#pragma once

#include "engine/render/TextureImage.h"

namespace Tavrel
{
// A picture that uses the pixels inside its file.
class FileImage final : public TextureImage
{
public:
    explicit FileImage(const TextureDescriptor& description);

    std::span<const std::byte> GetImage(int layer, int level) const override;
    void SetImage(int layer, int level, std::span<const std::byte> pixels);

    std::vector<std::byte> ownBytes; // for compressed files

private:
    std::vector<std::span<const std::byte>> images; // by layer, then level
};

// Size of a level in bytes; 0 for unsupported compressions
uint64_t GetLevelSize(const TextureDescriptor& descriptor, int level);

// Takes a single picture from the reader. Null if it is empty, too large or incomplete.
std::unique_ptr<TextureImage> ReadSinglePicture(BinaryReader& reader, const PixelFormat& format, uint32_t width,
                                                uint32_t height);

// For kinds of files whose colours aren't multiplied by their alpha yet. Leaves compressions that can't be unpacked.
std::unique_ptr<TextureImage> MultiplyColours(std::unique_ptr<TextureImage> image);
}
