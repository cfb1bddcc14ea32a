/*
 * Reads the first picture of a KTX file into a texture image. The header is read strictly in order
 * with a byte order taken from the file itself, and its numbers are looked up in a table that
 * gives the engine's pixel format. Compressed pictures and tightly packed rows go straight to the
 * shared picture reader, while padded rows are first copied without their padding. Either result
 * then has its colours multiplied by alpha.
 */
#include "engine/render/decoders/FileImage.h"
#include "engine/render/decoders/ImageDecoders.h"

#include <cstring>

namespace Tavrel
{
namespace
{
constexpr uint8_t Identifier[12] = {0xAB, 'K', 'T', 'X', ' ', '1', '1', 0xBB, '\r', '\n', 0x1A, '\n'};

// The files use OpenGL's numbers.
struct KtxFormat
{
    uint32_t type;   // 0: compressed
    uint32_t format; // the internal format if compressed
    PixelFormat pixelFormat;
};

// A pair that isn't listed makes the whole file unreadable. Two codes may share a pixel format, as
// 0x83F0 and 0x83F1 do. Compressed entries need type 0, because DecodeKtx picks the number to look
// up by it.
constexpr KtxFormat Formats[] = {
    {0x1401, 0x1908, PixelFormatRgba8},
    {0x1401, 0x80E1, PixelFormatBgra8},
    {0x1401, 0x1907, PixelFormatRgb8},
    {0x1401, 0x1906, PixelFormatA8},
    {0x1401, 0x1909, MakePixelFormat("L8")},
    {0x1401, 0x190A, MakePixelFormat("L8A8")},
    {0x8363, 0x1907, PixelFormatRgb565},
    {0x8033, 0x1908, PixelFormatRgba4},
    {0x8034, 0x1908, MakePixelFormat("R5G5B5A1", 2)},
    {0, 0x8D64, MakePixelFormat("R8G8B8", 1, CompressionKind::Etc, 1)},
    {0, 0x9274, MakePixelFormat("R8G8B8", 1, CompressionKind::Etc2Rgb)},
    {0, 0x9278, MakePixelFormat("R8G8B8A8", 1, CompressionKind::Etc2Rgba)},
    {0, 0x93B0, MakePixelFormat("R8G8B8A8", 1, CompressionKind::Astc)},
    {0, 0x83F0, MakePixelFormat("B8G8R8A8", 1, CompressionKind::Dxt, 1)},
    {0, 0x83F1, MakePixelFormat("B8G8R8A8", 1, CompressionKind::Dxt, 1)},
    {0, 0x83F2, MakePixelFormat("B8G8R8A8", 1, CompressionKind::Dxt, 3)},
    {0, 0x83F3, MakePixelFormat("B8G8R8A8", 1, CompressionKind::Dxt, 5)},
};

// The pointer refers to the constant table, so it stays valid and nobody has to free it.
const KtxFormat* FindFormat(uint32_t type, uint32_t format)
{
    for (const KtxFormat& entry : Formats)
        if (entry.type == type && entry.format == format)
            return &entry;
    return nullptr;
}

// Rows of uncompressed pixels are padded to four bytes.
std::unique_ptr<TextureImage> ReadSteppedRows(BinaryReader& reader, const PixelFormat& format, uint32_t width,
                                              uint32_t height)
{
    // For example, five pixels of three bytes make a row of 15 bytes and a step of 16, so one byte
    // is dropped from each row.
    const size_t row = format.BytesPerPixel() * width;
    const size_t step = (row + 3) / 4 * 4;
    if (row == step)
        return ReadSinglePicture(reader, format, width, height);
    // The limits on width and height also keep the conversions to int below in range.
    const std::span<const std::byte> rows = reader.ReadBytes(step * height);
    if (rows.empty() || width > 0xFFFF || height > 0xFFFF)
        return nullptr;
    auto image = std::make_unique<AllocatedTextureImage>(format, int(width), int(height));
    for (size_t y = 0; y < height; ++y)
        std::memcpy(&image->GetPixels()[y * row], &rows[y * step], row);
    return image;
}
}

// Reads only the first picture of the file, as textures have a single level.
std::unique_ptr<TextureImage> DecodeKtx(std::span<const std::byte> file)
{
    if (file.size() < sizeof Identifier || std::memcmp(file.data(), Identifier, sizeof Identifier) != 0)
        return nullptr;
    BinaryReader reader(file.subspan(sizeof Identifier));
    // This word is read in the reader's initial order and then handed back as the order for the
    // numbers that follow, so it has to come before them.
    reader.SetByteOrder(reader.ReadU32());
    const uint32_t type = reader.ReadU32();
    reader.Skip(4); // the size of the type
    const uint32_t format = reader.ReadU32();
    const uint32_t internalFormat = reader.ReadU32();
    reader.Skip(4); // the base format
    const uint32_t width = reader.ReadU32();
    const uint32_t height = reader.ReadU32();
    reader.Skip(16); // depth, array elements, faces, levels
    // The inner read takes the length of a block of variable size, and the outer call jumps over
    // that block. Without it the picture would be read from the wrong place.
    reader.Skip(reader.ReadU32());
    reader.Skip(4); // the first level's size
    // A type of 0 marks compression, where the internal format identifies the pixels instead.
    const KtxFormat* known = FindFormat(type, type ? format : internalFormat);
    // One check covers all the header reads above, before the width and height are used.
    if (!known || reader.HasFailed())
        return nullptr;
    return MultiplyColours(known->pixelFormat.IsCompressed()
                               ? ReadSinglePicture(reader, known->pixelFormat, width, height)
                               : ReadSteppedRows(reader, known->pixelFormat, width, height));
}
}
