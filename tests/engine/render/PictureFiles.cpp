#include "tests/engine/render/PictureFiles.h"

#include "engine/core/BinaryWriter.h"
#include "engine/core/Colour.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/TextureWriter.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb_image_write.h>

using namespace Tavrel;

namespace
{
AllocatedTextureImage MakePicture()
{
    AllocatedTextureImage image(PixelFormatRgba8, PictureSize, PictureSize);
    for (int y = 0; y < PictureSize; ++y)
        for (int x = 0; x < PictureSize; ++x)
        {
            const Colour colour{PictureColourAt(x, y)};
            std::byte* pixel = &image.GetPixels()[size_t(y * PictureSize + x) * 4];
            pixel[0] = std::byte(colour.Red());
            pixel[1] = std::byte(colour.Green());
            pixel[2] = std::byte(colour.Blue());
            pixel[3] = std::byte(colour.Alpha());
        }
    return image;
}

void Append(void* file, void* data, int size)
{
    const auto* bytes = static_cast<const std::byte*>(data);
    static_cast<FileBytes*>(file)->insert(static_cast<FileBytes*>(file)->end(), bytes, bytes + size);
}

void WriteWords(BinaryWriter& writer, std::initializer_list<uint32_t> words)
{
    for (const uint32_t word : words)
        writer.WriteU32(word);
}

FileBytes MakeDds(uint32_t fourCharacterCode, std::span<const std::byte> pixels)
{
    BinaryWriter writer;
    WriteWords(writer,
               {0x20534444, 124, 0x1007, PictureSize, PictureSize, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 32});
    if (fourCharacterCode)
        WriteWords(writer, {4, fourCharacterCode, 0, 0, 0, 0, 0});
    else
        WriteWords(writer, {0x41, 0, 32, 0xFF, 0xFF00, 0xFF0000, 0xFF000000});
    WriteWords(writer, {0x1000, 0, 0, 0, 0});
    writer.WriteBytes(pixels);
    return writer.TakeBytes();
}

// Blocks with a single colour each
FileBytes MakeDxtBlocks(bool hasAlpha)
{
    BinaryWriter writer;
    for (int y = 0; y < PictureSize; y += 4)
        for (int x = 0; x < PictureSize; x += 4)
        {
            const Colour c{PictureColourAt(x, y)};
            const auto colour = uint16_t(c.Red() >> 3 << 11 | c.Green() >> 2 << 5 | c.Blue() >> 3);
            if (hasAlpha)
                WriteWords(writer, {0x0000FFFF, 0}); // both ends opaque
            writer.WriteU16(colour);
            writer.WriteU16(colour);
            writer.WriteU32(0);
        }
    return writer.TakeBytes();
}

FileBytes MakeKtx(uint32_t type, uint32_t format, uint32_t internalFormat, std::span<const std::byte> pixels)
{
    BinaryWriter writer;
    WriteWords(writer, {0x58544BAB, 0xBB313120, 0x0A1A0A0D, 0x04030201, type, 1, format, internalFormat, format,
                        PictureSize, PictureSize, 0, 0, 1, 1, 0, uint32_t(pixels.size())});
    writer.WriteBytes(pixels);
    return writer.TakeBytes();
}

// The base colours have five bits; each half of a block is at least 2 darker or brighter.
FileBytes MakeEtcBlocks()
{
    BinaryWriter writer;
    for (int y = 0; y < PictureSize; y += 4)
        for (int x = 0; x < PictureSize; x += 4)
        {
            const Colour c{PictureColourAt(x, y)};
            for (const uint8_t value : {c.Red(), c.Green(), c.Blue()})
                writer.WriteU8(uint8_t(value >> 3 << 3));
            writer.WriteU8(2);
            writer.WriteU32(0);
        }
    return writer.TakeBytes();
}
}

uint32_t PictureColourAt(int x, int y)
{
    constexpr uint32_t Levels[4] = {0x00, 0x52, 0xAD, 0xFF};
    return 0xFF000000 | Levels[x / 4] << 16 | Levels[y / 4] << 8 | Levels[(x / 4 + y / 4) % 4];
}

std::vector<PictureFile> MakePictureFiles()
{
    const AllocatedTextureImage picture = MakePicture();
    const std::span<const std::byte> pixels = picture.GetImage(0, 0);
    FileBytes png;
    stbi_write_png_to_func(Append, &png, PictureSize, PictureSize, 4, pixels.data(), PictureSize * 4);
    FileBytes jpeg;
    stbi_write_jpg_to_func(Append, &jpeg, PictureSize, PictureSize, 4, pixels.data(), 100);

    std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 16 16\">";
    for (int y = 0; y < PictureSize; y += 4)
        for (int x = 0; x < PictureSize; x += 4)
        {
            char rectangle[100];
            std::snprintf(rectangle, sizeof rectangle,
                          "<rect x=\"%d\" y=\"%d\" width=\"4\" height=\"4\" fill=\"#%06x\"/>", x, y,
                          PictureColourAt(x, y) & 0xFFFFFF);
            svg += rectangle;
        }
    svg += "</svg>";
    const auto svgBytes = std::as_bytes(std::span(svg));

    return {
        {"PNG", png},
        {"JPEG", jpeg},
        {"tex", TextureWriter::WriteTex3Format(picture)},
        {"packed tex", TextureWriter::WriteCompactFormat(picture)},
        {"tex of 16 bits", TextureWriter::WriteTex3Format(*ConvertTextureImage(picture, PixelFormatRgb565))},
        {"DDS", MakeDds(0, pixels)},
        {"DDS DXT1", MakeDds(0x31545844, MakeDxtBlocks(false))},
        {"DDS DXT5", MakeDds(0x35545844, MakeDxtBlocks(true))},
        {"KTX", MakeKtx(0x1401, 0x1908, 0x8058, pixels)},
        {"KTX ETC", MakeKtx(0, 0, 0x8D64, MakeEtcBlocks())},
        {"SVG", FileBytes(svgBytes.begin(), svgBytes.end())},
    };
}
