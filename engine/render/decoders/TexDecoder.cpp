/*
 * Reads the engine's own uncompressed texture container. The descriptor comes first, then a word,
 * a list of pairs and a list of short words that are kept with the image, then a table of sizes
 * and finally the pixels of each level.
 */
#include "engine/render/TextureWriter.h"
#include "engine/render/decoders/FileImage.h"
#include "engine/render/decoders/ImageDecoders.h"

namespace Tavrel
{
namespace
{
constexpr int MaxLevels = 16; // from the largest possible size down to one pixel
}

std::unique_ptr<TextureImage> DecodeTex(std::span<const std::byte> file)
{
    BinaryReader reader(file);
    // A swapped magic number shows that the file was written in the other byte order, so later
    // reads are swapped.
    const uint32_t magic = reader.ReadU32();
    if (magic == __builtin_bswap32(TextureWriter::Magic))
        reader.SetByteOrder(__builtin_bswap32(BinaryReader::NativeOrder));
    else if (magic != TextureWriter::Magic)
        return nullptr;

    const TextureDescriptor descriptor = ReadTextureDescriptor(reader);
    const uint32_t fileWord = reader.ReadU32();
    std::vector<std::array<uint32_t, 2>> pairs(reader.ReadCount(8));
    for (auto& pair : pairs)
        pair = {reader.ReadU32(), reader.ReadU32()};
    std::vector<uint16_t> words(reader.ReadCount(2));
    for (uint16_t& word : words)
        word = reader.ReadU16();

    // The table needs four bytes for each size, so the bytes left bound its allocation: 40 bytes
    // allow at most ten sizes.
    const size_t count = size_t(descriptor.layers) * descriptor.mipmaps;
    if (reader.HasFailed() || count == 0 || count > reader.GetLeft() / 4 || descriptor.mipmaps > MaxLevels)
        return nullptr;
    std::vector<uint32_t> sizes(count);
    for (uint32_t& size : sizes)
        size = reader.ReadU32();

    auto image = std::make_unique<FileImage>(descriptor);
    image->fileWord = fileWord;
    image->filePairs = std::move(pairs);
    image->fileWords = std::move(words);
    for (int layer = 0; layer < descriptor.layers; ++layer)
        for (int level = 0; level < descriptor.mipmaps; ++level)
        {
            // Sizes run by layer, then level: with four levels, layer 2 and level 1 use entry 9.
            // The stated size is consumed whole, even if larger than needed, so the next level
            // starts in the right place.
            const uint32_t size = sizes[size_t(layer) * descriptor.mipmaps + size_t(level)];
            if (size < GetLevelSize(descriptor, level))
                return nullptr;
            image->SetImage(layer, level, reader.ReadBytes(size));
        }
    return reader.HasFailed() ? nullptr : std::move(image);
}
}
