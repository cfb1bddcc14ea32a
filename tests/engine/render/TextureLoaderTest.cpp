#include "engine/render/TextureLoader.h"

#include "engine/core/Colour.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/decoders/ImageDecoders.h"
#include "tests/engine/render/PictureFiles.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace Tavrel;

namespace
{
// The average difference per channel from the original picture
double GetError(const TextureImage& image)
{
    const std::unique_ptr<TextureImage> converted = ConvertTextureImage(image, PixelFormatRgba8);
    const std::span<const std::byte> pixels = (converted ? *converted : image).GetImage(0, 0);
    int sum = 0;
    for (size_t i = 0; i < pixels.size(); ++i)
    {
        const Colour colour{PictureColourAt(int(i / 4 % PictureSize), int(i / 4 / PictureSize))};
        const int expected[4] = {colour.Red(), colour.Green(), colour.Blue(), colour.Alpha()};
        sum += std::abs(expected[i % 4] - int(pixels[i]));
    }
    return pixels.empty() ? 255.0 : double(sum) / double(pixels.size());
}

// The reader may fail or return any picture; the sanitizers report invalid memory accesses.
void ReadPicture(const FileBytes& bytes)
{
    if (const std::unique_ptr<TextureImage> image = DecodePicture(bytes))
        ConvertTextureImage(*image, PixelFormatRgba8);
}

void ReadAtlas(const FileBytes& bytes)
{
    const auto atlas = MakeSmart<TextureAtlas>(0, 0, 0, TextureAtlas::Format::Rgba8);
    if (atlas->Load(bytes, "atlas"))
        atlas->FindByName("coin");
}

FileBytes MakeAtlasFile()
{
    const auto atlas = MakeSmart<TextureAtlas>(32, 32, 1, TextureAtlas::Format::Rgba8);
    const std::vector<std::byte> pixels(8 * 8 * 4, std::byte{200});
    for (const char* name : {"coin", "gem", "heart", "star", "bolt"})
        atlas->AddImage(pixels, 8, 8, AtlasKey::FromName(name));
    return atlas->Save(std::vector<AsciiString>{"page.tex"});
}
}

TEST(TextureLoader, ReadsTheSamePictureFromEveryFormat)
{
    for (const PictureFile& file : MakePictureFiles())
    {
        const AcquiredImage image(CreateTextureLoaderFromMemory(file.bytes));
        ASSERT_TRUE(image) << file.format;
        EXPECT_EQ(image->descriptor.width, PictureSize) << file.format;
        EXPECT_LT(GetError(*image.Get()), 5) << file.format;
    }
}

TEST(TextureLoader, MultipliesColoursByTheirAlpha)
{
    for (PictureFile& file : MakePictureFiles())
        if (file.format == "DDS" || file.format == "KTX")
        {
            file.bytes.back() = std::byte{0x80}; // the alpha of the last pixel
            const AcquiredImage image(CreateTextureLoaderFromMemory(file.bytes));
            ASSERT_TRUE(image) << file.format;
            const std::span<const std::byte> pixels = image->GetImage(0, 0);
            EXPECT_EQ(int(pixels[pixels.size() - 4]), 0x80) << file.format;
        }
}

TEST(TextureLoader, SurvivesFilesThatAreCutOrCorrupted)
{
    std::vector<PictureFile> files = MakePictureFiles();
    files.push_back({"atlas", MakeAtlasFile()});
    for (const PictureFile& file : files)
    {
        const auto read = file.format == "atlas" ? ReadAtlas : ReadPicture;
        const size_t size = file.bytes.size();
        for (size_t length = 0; length < size; length += 1 + size / 300)
            read(FileBytes(file.bytes.begin(), file.bytes.begin() + std::ptrdiff_t(length)));
        for (size_t at = 0; at < size; at += at < 160 ? 1 : 1 + size / 200)
            for (const int wrong : {0x00, 0x7F, 0xFF})
            {
                FileBytes bytes = file.bytes;
                bytes[at] = std::byte(wrong);
                read(bytes);
            }
    }
}

TEST(TextureLoader, NamesTheFileThatCannotBeRead)
{
    static std::string lines;
    auto root = MakeMemoryRoot();
    const std::vector<PictureFile> files = MakePictureFiles();
    for (const PictureFile& file : files)
        root->Add(file.format.c_str(),
                  FileBytes(file.bytes.begin(), file.bytes.begin() + std::ptrdiff_t(file.bytes.size() / 2)));
    FileSystem::GetInstance().Mount(std::move(root), "halves", 0);
    const LogSink former = SetLogSink([](std::string_view line) { lines += line; });
    for (const PictureFile& file : files)
    {
        const SmartPtr<TextureSource> half = CreateTextureLoaderFromFile(file.format.c_str());
        ASSERT_TRUE(half) << file.format;
        EXPECT_FALSE(AcquiredImage(half)) << file.format;
        EXPECT_NE(lines.find(file.format + ": "), std::string::npos) << file.format;
    }
    EXPECT_FALSE(CreateTextureLoaderFromFile("nothing"));
    SetLogSink(former);
    FileSystem::GetInstance().Unmount("halves");
}

TEST(DownScaleTextureLoader, KeepsTheReducedPictureUntilTheOriginalChanges)
{
    FileSystem& files = FileSystem::GetInstance();
    const std::string folder = testing::TempDir() + "quillmere-cache";
    files.Mount(MakeFolderRoot(folder.c_str(), false), "engine", FileSystem::Hidden);
    auto root = MakeMemoryRoot();
    MemoryRoot& originals = *root;
    files.Mount(std::move(root), "originals", 0);

    const auto getColour = [](const char* colour, MemoryRoot& files)
    {
        const std::string svg =
            std::string("<svg viewBox='0 0 16 8'><rect width='16' height='8' fill='") + colour + "'/></svg>";
        const auto bytes = std::as_bytes(std::span(svg));
        files.Add("field.svg", FileBytes(bytes.begin(), bytes.end()));
        const AcquiredImage image(MakeTextureSource("field.svg", true, 2));
        EXPECT_EQ(std::pair(image->descriptor.width, image->descriptor.height), std::pair(uint16_t(8), uint16_t(4)));
        return int(image->GetImage(0, 0)[0]); // blue
    };
    EXPECT_EQ(getColour("#000040", originals), 0x40);
    EXPECT_TRUE(files.Exists("downscaled_textures_2/field.svg", HashName("engine")));
    EXPECT_EQ(getColour("#000040", originals), 0x40);
    EXPECT_EQ(getColour("#000080", originals), 0x80);
    files.Unmount("originals");
    files.Unmount("engine");
    std::filesystem::remove_all(folder);
}

TEST(Texture, ReadsADamagedPictureOnceUntilItChanges)
{
    class Damaged : public CachedTextureSource
    {
    public:
        uint32_t GetIdentity() const override { return 0; }
        AsciiString Describe() const override { return "damaged"; }
        int reads = 0;

    protected:
        TextureImage* CreateImage() override { return ++reads, nullptr; }
        void DestroyImage(TextureImage*) override {}
    };
    const auto source = MakeSmart<Damaged>();
    const SmartPtr<Texture2D> texture = iPhone::Texture2D_iPhone::Create(source, true, RescaleMode::Scale, false);
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_FALSE(texture->GetGpuTexture());
    EXPECT_EQ(source->reads, 1);
    source->NotifyChanged();
    texture->GetGpuTexture();
    EXPECT_EQ(source->reads, 2);
}
