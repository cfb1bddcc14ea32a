/*
 * Unpacks a zlib-compressed texture file into memory and passes the result to DecodeTex, after
 * checking the sizes in its header.
 */
#include "engine/render/TextureWriter.h"
#include "engine/render/decoders/FileImage.h"
#include "engine/render/decoders/ImageDecoders.h"

#include <libdeflate.h>

namespace Tavrel
{
std::unique_ptr<TextureImage> DecodeCompactTex(std::span<const std::byte> file)
{
    constexpr uint64_t HighestRatio = 1032; // possible with this compression
    constexpr uint64_t LargestFile = 1 << 30;

    BinaryReader reader(file);
    if (reader.ReadU32() != TextureWriter::CompactMagic)
        return nullptr;
    const uint32_t packedSize = reader.ReadU32();
    const uint32_t size = reader.ReadU32();
    reader.Skip(4);
    const std::span<const std::byte> packed = reader.ReadBytes(packedSize);
    // Limits the size before memory is allocated for it: 1000 packed bytes can claim at most
    // 1032000, and no file more than 1 GiB.
    if (packed.empty() || size > std::min(packed.size() * HighestRatio, LargestFile))
        return nullptr;

    const std::unique_ptr<libdeflate_decompressor, void (*)(libdeflate_decompressor*)> decompressor(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    std::vector<std::byte> bytes(size);
    // With null for the actual size, libdeflate only succeeds if the output fills the buffer
    // exactly.
    if (!decompressor || libdeflate_zlib_decompress(decompressor.get(), packed.data(), packed.size(), bytes.data(),
                                                    size, nullptr) != LIBDEFLATE_SUCCESS)
        return nullptr;
    std::unique_ptr<TextureImage> image = DecodeTex(bytes);
    // The image's pixels refer to these bytes, so it must own them. Moving the vector keeps their
    // address.
    if (image)
        static_cast<FileImage&>(*image).ownBytes = std::move(bytes);
    return image;
}
}
