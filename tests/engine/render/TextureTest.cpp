#include "engine/core/MainThreadQueue.h"
#include "engine/core/Timing.h"
#include "engine/render/Texture2D_iPhone.h"
#include "engine/render/TextureAtlas.h"
#include "engine/render/TextureLoader.h"
#include "engine/render/TextureWriter.h"
#include "engine/render/VectorImage.h"
#include "engine/render/VertBatch.h"
#include "engine/render/svg/SvgParser.h"
#include "platform/gpu/Device.h"
#include "tests/engine/render/PictureFiles.h"
#include "tests/engine/render/RendererFixture.h"

#include <thread>

using namespace Tavrel;

class TextureTest : public RendererFixture
{
};

TEST_F(TextureTest, ShowsEveryFormatAlike)
{
    for (const PictureFile& file : MakePictureFiles())
    {
        const SmartPtr<Texture2D> texture =
            Texture2D::Create(CreateTextureLoaderFromMemory(file.bytes), RescaleMode::Scale);
        ASSERT_TRUE(texture && texture->GetGpuTexture()) << file.format;
        // Samples 2, 6, 10 and 14 in both directions, one point in each 4 by 4 block of the 16 by
        // 16 picture. The tolerance of 12 leaves room for formats that don't keep colours exactly.
        for (int y = 2; y < PictureSize; y += 4)
            for (int x = 2; x < PictureSize; x += 4)
            {
                const Colour shown{PixelOf(*texture->GetGpuTexture(), x, y)};
                const Colour expected{PictureColourAt(x, y)};
                EXPECT_NEAR(shown.Red(), expected.Red(), 12) << file.format;
                EXPECT_NEAR(shown.Green(), expected.Green(), 12) << file.format;
                EXPECT_NEAR(shown.Blue(), expected.Blue(), 12) << file.format;
            }
    }
}

TEST_F(TextureTest, FreesItsMemory)
{
    // The total is static and so outlives a test. It is compared with its value at the start
    // rather than with zero.
    const int64_t before = Texture::GetTotalGPUMemory();
    const std::vector<PictureFile> files = MakePictureFiles();
    for (int i = 0; i < 100; ++i)
    {
        // The mode alternates between the values 0 and 1. The pointer drops its texture at the end
        // of each round, so memory kept by one round would still be in the final total.
        const SmartPtr<Texture2D> texture =
            Texture2D::Create(CreateTextureLoaderFromMemory(files[size_t(i) % files.size()].bytes), RescaleMode(i % 2));
        ASSERT_TRUE(texture);
        EXPECT_GT(Texture::GetTotalGPUMemory(), before);
    }
    EXPECT_EQ(Texture::GetTotalGPUMemory(), before);
}

TEST_F(TextureTest, FollowsItsSource)
{
    // The drawing is 2 by 1 units and its left half is red. At 20 by 10 pixels red covers x from 0
    // to 9, so 5 is red and 15 is empty.
    const auto source = MakeSmart<VectorImageTextureSource>(
        MakeSmart<VectorImage>(ParseSvgText("<svg viewBox='0 0 2 1'><rect width='1' height='1' fill='#f00'/></svg>")),
        VectorImageRenderParams{.width = 20, .height = 10});
    const SmartPtr<Texture2D> texture = Texture2D::Create(source, RescaleMode::Scale);
    EXPECT_EQ(PixelOf(*texture->GetGpuTexture(), 5, 5), 0xFFFF0000);
    EXPECT_EQ(PixelOf(*texture->GetGpuTexture(), 15, 5), 0u);

    // Rotated around the centre by half a turn, and twice as large
    source->SetRenderParams({.width = 40, .height = 20, .axisX = {-1, 0}, .axisY = {0, -1}});
    // The texture object stays the same, and asking it for its GPU texture has to give the new
    // picture. The half turn moves red to x from 20 to 39, so now 30 is red and 10 is empty.
    EXPECT_EQ(texture->GetGpuTexture()->Width(), 40);
    EXPECT_EQ(PixelOf(*texture->GetGpuTexture(), 10, 10), 0u);
    EXPECT_EQ(PixelOf(*texture->GetGpuTexture(), 30, 10), 0xFFFF0000);
}

// Each letter that a text shows for the first time adds a picture to a page that is in use.
TEST_F(TextureTest, KeepsTheTextureOfAnAtlasThatGrows)
{
    const auto atlas = MakeSmart<TextureAtlas>(64, 64, 1, TextureAtlas::Format::Rgba8);
    atlas->SetNoMipMaps(true);
    std::shared_ptr<Gpu::Texture> shown;
    for (uint8_t shade = 1; shade < 20; ++shade)
    {
        // Sizes vary from 4 to 8 so that the packing is uneven: shade 1 gives 5, shade 4 gives 8
        // and shade 5 gives 4 again.
        const uint32_t size = 4 + shade % 5;
        const std::vector<std::byte> pixels(size_t(size) * size * 4, std::byte{shade});
        const AtlasNode* node = atlas->AddImage(pixels, size, size, {shade, 0});
        const std::shared_ptr<Gpu::Texture> texture = node->GetRegion().texture->GetGpuTexture();
        EXPECT_TRUE(!shown || shown == texture) << int(shade);
        shown = texture;
    }
    for (uint8_t shade = 1; shade < 20; ++shade)
    {
        // Looks at the pictures only after the last one was added, which also shows whether a
        // later one overwrote an earlier one. The right and bottom edges are exclusive, hence the
        // minus 1. All four bytes equal the shade, so shade 3 reads as 0x03030303 in any channel
        // order.
        const AtlasNode* node = atlas->Find({shade, 0});
        for (const uint32_t corner : {node->x, node->right - 1})
            EXPECT_EQ(PixelOf(*shown, int(corner), int(node->bottom) - 1), shade * 0x01010101u) << int(shade);
    }
}

TEST_F(TextureTest, ShowsItsStandInUntilAWorkerHasReadIt)
{
    GetWorkerPool().EnsureWorkers(1);
    const auto make = []
    {
        return StaticCast<iPhone::Texture2D_iPhone>(iPhone::Texture2D_iPhone::Create(
            CreateTextureLoaderFromMemory(MakePictureFiles()[0].bytes), false, RescaleMode::Scale, false));
    };
    const auto small = make();
    EXPECT_TRUE(small->GetGpuTexture()); // without a stand-in, it is read at once

    const auto waiting = make();
    waiting->SetStandIn(small);
    EXPECT_EQ(waiting->GetGpuTexture(), small->GetGpuTexture());
    // Gives up after 1000 rounds, so a read that doesn't finish fails the check below instead of
    // hanging. Nothing else ticks the clock or runs the queue here, and the finished texture needs
    // the main thread.
    for (int i = 0; i < 1000 && waiting->GetGpuTexture() == small->GetGpuTexture(); ++i)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Timing::GetInstance().Tick();
        MainThreadQueue::GetInstance().RunPending();
    }
    EXPECT_NE(waiting->GetGpuTexture(), small->GetGpuTexture());

    const auto needed = make();
    needed->SetStandIn(small);
    // Load doesn't leave the work to the queue: the real texture has to be there on the very next
    // call.
    needed->Load();
    EXPECT_NE(needed->GetGpuTexture(), small->GetGpuTexture());
    EXPECT_EQ(needed->GetGpuTexture()->Width(), PictureSize);
}

TEST_F(TextureTest, LooksSmoothWhenDrawnSmall)
{
    AllocatedTextureImage stripes(PixelFormatRgba8, 64, 64);
    // The width of 64 is a multiple of 4, so i % 4 gives the same columns in each row: 0 and 1 are
    // white, 2 and 3 are black.
    for (size_t i = 0; i < 64 * 64; ++i)
        std::ranges::fill(stripes.GetPixels().subspan(i * 4, 4), i % 4 < 2 ? std::byte{255} : std::byte{0});
    const SmartPtr<Texture2D> texture =
        Texture2D::Create(CreateTextureLoaderFromMemory(TextureWriter::WriteTex3Format(stripes)), RescaleMode::Scale);
    const BatchTexture picture(texture);
    VertBatch batch(8);
    batch.SetLayerCount(1);
    DrawFrame(
        [&]
        {
            // Squeezes 64 texels into 9 pixels, about 7 for each, so stripes 2 texels wide have to
            // blend into a middle grey. The second square has one texel for each pixel: x 33 shows
            // column 1, which is white, and 34 shows column 2, which is black.
            batch.GetLayer(0)->AddTriangleFan(Quad(0, 0, 9, 9), &picture);
            batch.GetLayer(0)->AddTriangleFan(Quad(32, 0, 64, 64), &picture);
            batch.GetLayer(0)->Draw(true);
        });
    for (int x = 1; x < 8; ++x)
        EXPECT_NEAR(Colour{Pixel(x, 4)}.Red(), 128, 16) << x;
    EXPECT_EQ(Pixel(33, 4), ColourWhite.value) << "unchanged at its own size";
    EXPECT_EQ(Pixel(34, 4), ColourBlack.value);
}

TEST_F(TextureTest, PadsToPowersOfTwo)
{
    const SmartPtr<Texture2D> texture =
        Texture2D::Create(CreateTextureLoaderFromMemory(MakePictureFiles()[0].bytes), RescaleMode::Pad);
    EXPECT_EQ(texture->GetWidth(), PictureSize) << "16 is one already";
    const auto drawing =
        MakeSmart<VectorImage>(ParseSvgText("<svg viewBox='0 0 9 5'><rect width='9' height='5'/></svg>"));
    const SmartPtr<Texture2D> padded = Texture2D::Create(
        MakeSmart<VectorImageTextureSource>(drawing, VectorImageRenderParams{.width = 9, .height = 5}),
        RescaleMode::Pad);
    // 9 goes up to 16 and 5 to 8. The content rectangle still tells which part holds the drawing.
    EXPECT_EQ(padded->GetWidth(), 16);
    EXPECT_EQ(padded->GetHeight(), 8);
    EXPECT_EQ(padded->GetDescriptor().ContentRectangle(), (IntRectangle{0, 0, 9, 5}));
}
