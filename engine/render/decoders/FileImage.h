#pragma once

#include "engine/render/TextureImage.h"

namespace Tavrel
{
// A picture whose pixels lie in the file that it was read from.
class FileImage final : public TextureImage
{
public:
    explicit FileImage(const TextureDescriptor& description);

    std::span<const std::byte> GetImage(int layer, int level) const override;
    void SetImage(int layer, int level, std::span<const std::byte> pixels);

    std::vector<std::byte> ownBytes; // of a file that had to be unpacked

private:
    std::vector<std::span<const std::byte>> images; // by layer, then level
};

// The bytes that a level takes; 0 for a compression that has no reader.
uint64_t GetLevelSize(const TextureDescriptor& descriptor, int level);

// A single picture, taken from the reader. None when it is empty, too large, or not there as a whole.
std::unique_ptr<TextureImage> ReadSinglePicture(BinaryReader& reader, const PixelFormat& format, uint32_t width,
                                                uint32_t height);
}
