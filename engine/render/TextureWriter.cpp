/*
 * Turns a texture image into the bytes of a file: a header, a table of image sizes, then the
 * pixels. The compact format wraps those same bytes in a short header and zlib compression, so
 * both formats share one layout inside. Save writes the uncompressed one.
 */
#include "engine/render/TextureWriter.h"

#include "engine/core/BinaryWriter.h"

#include <libdeflate.h>

namespace Tavrel
{
namespace
{
// Writes four bytes, then two for each channel. The fourth byte has the bits of endian regrouped:
// bit 0 moves to bit 7, bits 1 to 3 to bits 4 to 6, and the upper four to the bottom. For example,
// 0x25 gives 0x80 + 0x20 + 0x02 = 0xA2.
void WritePixelFormat(BinaryWriter& writer, const PixelFormat& format)
{
    writer.WriteU8(uint8_t(format.compression));
    writer.WriteU8(format.variant);
    writer.WriteU8(format.reserved);
    // Files store the group count in the low bits, then the size, then the flag.
    writer.WriteU8(uint8_t((format.endian & 1) << 7 | (format.endian >> 1 & 7) << 4 | format.endian >> 4));
    for (const PixelFormat::Channel& channel : format.channels)
    {
        writer.WriteU8(channel.bits);
        writer.WriteU8(channel.identifier);
    }
}
}

FileBytes TextureWriter::WriteTex3Format(const TextureImage& image)
{
    const TextureDescriptor& descriptor = image.descriptor;
    BinaryWriter writer;
    writer.WriteU32(Magic);
    WritePixelFormat(writer, descriptor.pixelFormat);
    writer.WriteU32(descriptor.reserved);
    writer.WriteU16(descriptor.width);
    writer.WriteU16(descriptor.height);
    writer.WriteU16(descriptor.layers);
    writer.WriteU16(descriptor.mipmaps);
    writer.WriteU32(descriptor.nominalWidth);
    writer.WriteU32(descriptor.nominalHeight);
    writer.WriteU32(image.fileWord);
    // The count comes before the raw elements, so that a reader knows where they end. The elements
    // are written as they lie in memory.
    writer.WriteU32(uint32_t(image.filePairs.size()));
    writer.WriteBytes(std::as_bytes(std::span(image.filePairs)));
    writer.WriteU32(uint32_t(image.fileWords.size()));
    writer.WriteBytes(std::as_bytes(std::span(image.fileWords)));

    // Sizes come before any pixels, so a reader can work out where each image starts. Both loops
    // must keep the same order: 2 layers with 3 mipmaps give the three levels of layer 0, then
    // those of layer 1.
    for (int layer = 0; layer < descriptor.layers; ++layer)
        for (int level = 0; level < descriptor.mipmaps; ++level)
            writer.WriteU32(uint32_t(image.GetImage(layer, level).size()));
    for (int layer = 0; layer < descriptor.layers; ++layer)
        for (int level = 0; level < descriptor.mipmaps; ++level)
            writer.WriteBytes(image.GetImage(layer, level));
    return writer.TakeBytes();
}

FileBytes TextureWriter::WriteCompactFormat(const TextureImage& image)
{
    constexpr int Level = 9; // higher ones take several times as long, and save 1 %
    const std::unique_ptr<libdeflate_compressor, void (*)(libdeflate_compressor*)> compressor(
        libdeflate_alloc_compressor(Level), libdeflate_free_compressor);
    const FileBytes file = WriteTex3Format(image);
    // The bound is the largest size the result can have, so the compression can't run out of room.
    // The unused rest is cut off when writing.
    FileBytes packed(libdeflate_zlib_compress_bound(compressor.get(), file.size()));
    const size_t size =
        libdeflate_zlib_compress(compressor.get(), file.data(), file.size(), packed.data(), packed.size());
    BinaryWriter writer;
    writer.WriteU32(CompactMagic);
    writer.WriteU32(uint32_t(size));
    writer.WriteU32(uint32_t(file.size()));
    writer.WriteU32(0);
    writer.WriteBytes(std::span(packed).first(size));
    return writer.TakeBytes();
}

bool TextureWriter::Save(const AsciiString& path, FileSystem::RootId root, const SmartPtr<TextureSource>& source)
{
    // Holds the picture until the file is written, and then gives it back.
    const AcquiredImage image(source);
    return image && FileSystem::GetInstance().Save(path, WriteTex3Format(*image.Get()), root);
}
}
