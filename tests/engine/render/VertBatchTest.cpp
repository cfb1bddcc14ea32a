/*
 * Fills a layer of a vertex batch with triangles, lines and callbacks, draws it, and checks both
 * the pixels and how many GPU draws were needed. Tests add their shapes inside DrawFrame, which
 * returns the passes of the frame, and read the window afterwards with Pixel. The order given to
 * an item, not the moment it was added, decides what lies on top. The last tests look at limits
 * instead: the room for vertices and allocations in a frame.
 */
#include "engine/render/VertBatch.h"

#include "engine/render/IRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/support/AllocationCounter.h"

using namespace Tavrel;

class VertBatchTest : public RendererFixture
{
protected:
    void SetUp() override
    {
        // This override replaces the fixture's own set-up, so that has to be called here.
        RendererFixture::SetUp();
        batch.SetLayerCount(1);
        layer = batch.GetLayer(0);
    }

    VertBatch batch{20000};
    // Belongs to the batch. It can be fetched only after the layer count is set, since a layer
    // beyond the count is null.
    VertBatchLayer* layer = nullptr;
};

TEST_F(VertBatchTest, DrawsThirtyIconsOfOneAtlasAtOnce)
{
    const SmartPtr<Texture2D> atlas = MakeTexture(8, 4, std::vector<uint32_t>(32, ColourGreen.value));
    const std::vector<Gpu::Pass> passes = DrawFrame(
        [&]
        {
            for (int i = 0; i < 30; ++i)
            {
                // Each icon is one texel of the 8 by 4 atlas: icon 11 has column 3 and so takes u
                // from 0.375 to 0.5.
                const float u = float(i % 8) / 8;
                const BatchTexture icon(TextureRegion{atlas, {u, 0, u + 0.125f, 0.25f}, 1, 1});
                // Ten icons in a row, 6 pixels apart and 5 wide. Icon 29 is at x 54 and y 12,
                // where its red square covers just the corner pixel.
                layer->AddTriangleFan(Quad(float(i % 10 * 6), float(i / 10 * 6), 5, 5), &icon);
                layer->AddTriangleFan(Quad(float(i % 10 * 6), float(i / 10 * 6), 1, 1, ColourRed), nullptr);
            }
            layer->Draw(true);
        });
    ASSERT_EQ(passes.size(), 1u);
    // Textured and plain squares were added in turn, yet each kind has to end up in a single draw.
    // A square has two triangles, so 30 icons make 180 indices.
    ASSERT_EQ(passes[0].draws.size(), 2u); // the icons, then the plain squares
    EXPECT_EQ(passes[0].draws[0].indexCount, 180u);
    EXPECT_EQ(Pixel(3, 3), ColourGreen.value);
    EXPECT_EQ(Pixel(54, 12), ColourRed.value);
}

TEST_F(VertBatchTest, KeepsColoursOrderAndBlending)
{
    const SmartPtr<Texture2D> white = MakeTexture(1, 1, {~0u});
    const BatchTexture picture(white);
    DrawFrame(
        [&]
        {
            const Colour halfRed = Colour::FromBytes(255, 0, 0, 128);
            // The last argument is the order. Blue has 1 and is drawn first, although it was added
            // second. Red with alpha 128 over it leaves 0x80 of red and 0x7F of blue, and adding
            // green to blue gives cyan.
            layer->AddTriangleFan(Quad(0, 0, 10, 10, halfRed), &picture, nullptr, nullptr, BlendMode::Alpha, 5);
            layer->AddTriangleFan(Quad(0, 0, 20, 10, ColourBlue), &picture, nullptr, nullptr, BlendMode::Opaque, 1);
            layer->AddTriangleFan(Quad(10, 0, 10, 10, ColourGreen), &picture, nullptr, nullptr, BlendMode::Additive, 5);
            const std::array<Vertex, 4> quad = Quad(0, 0, 10, 10, ColourYellow);
            const Matrix44 down = Matrix44::Translation({0, 20, 0});
            // Separate triangles need all their corners, so 0 and 2 appear twice. The matrix moves
            // the square to y from 20 to 29, which leaves y 15 black.
            layer->AddTriangles(std::array{quad[0], quad[1], quad[2], quad[0], quad[2], quad[3]}, nullptr, nullptr,
                                &down);
            layer->Draw(true);
        });
    EXPECT_EQ(Pixel(5, 5), 0xFF80007Fu);
    EXPECT_EQ(Pixel(15, 5), ColourCyan.value);
    EXPECT_EQ(Pixel(5, 25), ColourYellow.value);
    EXPECT_EQ(Pixel(5, 15), ColourBlack.value);
}

TEST_F(VertBatchTest, RunsCallbacksInOrder)
{
    const std::vector<Gpu::Pass> passes = DrawFrame(
        [&]
        {
            // Added first but drawn last, because 1 comes after the callback's default order and
            // -1 before it.
            layer->AddTriangleFan(Quad(0, 0, 20, 20, ColourRed), nullptr, nullptr, nullptr, BlendMode::Alpha, 1);
            layer->AddTriangleFan(Quad(0, 0, 20, 20, ColourRed), nullptr, nullptr, nullptr, BlendMode::Alpha, -1);
            layer->AddCallback(
                []
                {
                    GetRenderer().SetDepthTest(true); // must not affect later draws
                    GetRenderer().SetDepthFunc(Gpu::CompareFunction::Never);
                    MetalShaderManager::GetInstance().ResetMatrices();
                    SetProjection(Width, Height);
                    VertBatch other(10);
                    other.SetLayerCount(1);
                    other.GetLayer(0)->AddTriangleFan(Quad(0, 0, 20, 20, ColourBlue), nullptr);
                    // The line has no length and shows nothing, but it still counts as a draw.
                    other.GetLayer(0)->AddLines(std::array{Vertex{}, Vertex{}});
                    other.GetLayer(0)->Draw(true);
                });
            layer->Draw(true);
        });
    // The draws are red with order -1, the callback's blue square and its line, then red with
    // order 1. The last one hides the blue, and would be missing if the callback's depth test
    // stayed on.
    ASSERT_EQ(passes[0].draws.size(), 4u);
    EXPECT_EQ(passes[0].draws[2].primitive, Gpu::Primitive::Lines);
    EXPECT_EQ(Pixel(5, 5), ColourRed.value);
}

TEST_F(VertBatchTest, ShowsATurnedTargetUprightInItself)
{
    // Red above green, with a soft lower edge. Rotated clockwise by 90 degrees, red is on the right.
    const SmartPtr<Texture2D> target = CreateRenderTarget(20, 20);
    EXPECT_TRUE(target->NeedsRedraw());
    DrawFrame(
        [&]
        {
            ASSERT_EQ(target->BeginCapture({1, 1, 1}), 1);
            // The projection has to match what is drawn into: 20 by 20 for the target, and the
            // window's size again once the capture has ended.
            SetProjection(20, 20);
            layer->AddTriangleFan(Quad(0, 0, 20, 10, ColourRed), nullptr);
            layer->AddTriangleFan(Quad(0, 10, 20, 5, ColourGreen), nullptr);
            layer->AddTriangleFan(Quad(0, 15, 20, 5, Colour::FromBytes(0, 255, 0, 128)), nullptr);
            layer->Draw(true);
            target->EndCapture(nullptr);

            SetProjection(Width, Height);
            // Turns first and moves afterwards, so a point x, y of the target lands at 30 - y, 5 +
            // x. Red, at y from 0 to 10, covers x from 20 to 30, and the soft edge covers x from
            // 10 to 15. The picture ends at y 25, so 28 is black.
            const Matrix44 turned = Matrix44::RotationZ(std::acos(-1.0f) / 2) * Matrix44::Translation({30, 5, 0});
            const BatchTexture picture(target);
            layer->AddTriangleFan(Quad(0, 0, 20, 20), &picture, nullptr, &turned);
            layer->Draw(true);
        });
    EXPECT_FALSE(target->NeedsRedraw());
    EXPECT_EQ(PixelOf(*target->GetGpuTexture(), 10, 2), ColourRed.value);
    EXPECT_EQ(Pixel(27, 15), ColourRed.value);
    EXPECT_EQ(Pixel(17, 15), ColourGreen.value);
    EXPECT_NEAR(double(Pixel(12, 15) >> 8 & 0xFF), 128, 1); // the same as when drawn directly into the window
    EXPECT_EQ(Pixel(12, 28), ColourBlack.value);
}

TEST_F(VertBatchTest, DrawsEffectsWithTheirValues)
{
    const SmartPtr<Effect> effect = MakeSmart<Effect>(FindOrAddNamedEntry("addColour"));
    effect->Declare({"addColourValue_R", ShaderParameterType::Float, 1, 0});
    effect->Declare({"addColourValue_G", ShaderParameterType::Float, 1, 1});
    const SmartPtr<EffectPropertyValues> reddish = MakeSmart<EffectPropertyValues>(effect);
    const SmartPtr<EffectPropertyValues> greenish = MakeSmart<EffectPropertyValues>(effect);
    EXPECT_TRUE(reddish->Set("addColourValue_R", 1.0f));
    EXPECT_TRUE(greenish->Set("addColourValue_G", 1.0f));
    // Setting a value fails for a name that the effect doesn't declare and for a type other than
    // the declared one.
    EXPECT_FALSE(greenish->Set("addColourValue_B", 1.0f));
    EXPECT_FALSE(greenish->Set("addColourValue_G", Vector2()));

    const SmartPtr<Texture2D> blue = MakeTexture(1, 1, {ColourBlue.value});
    const BatchTexture picture(blue);
    const std::vector<Gpu::Pass> passes = DrawFrame(
        [&]
        {
            layer->AddTriangleFan(Quad(0, 0, 10, 10), &picture, reddish.Get());
            layer->AddTriangleFan(Quad(10, 0, 10, 10), &picture, greenish.Get());
            layer->Draw(true);
        });
    // Different values of one effect mustn't split the draw. Each square still shows its own: blue
    // plus red is magenta, blue plus green is cyan.
    EXPECT_EQ(passes[0].draws.size(), 1u);
    EXPECT_EQ(Pixel(5, 5), ColourMagenta.value);
    EXPECT_EQ(Pixel(15, 5), ColourCyan.value);
}

TEST_F(VertBatchTest, RefusesTooManyVertices)
{
    VertBatch small(8);
    small.SetLayerCount(2);
    small.GetLayer(1)->AddTriangleFan(Quad(0, 0, 1, 1), nullptr);
    // With 4 of 8 vertices used, 5 more don't fit. The fan is refused as a whole, so neither its
    // vertices nor its indices are added.
    small.GetLayer(1)->AddTriangleFan(std::array<Vertex, 5>{}, nullptr);
    EXPECT_EQ(small.GetUsedVertices(), 4);
    EXPECT_EQ(small.GetLayer(1)->GetItem(0).indices.GetSize(), 6u);
    EXPECT_TRUE(small.GetLayer(0)->IsEmpty());
    small.SetLayerCount(1);
    EXPECT_EQ(small.GetLayer(1), nullptr);
    // A large batch has a limit too: 65536 is as many vertices as 16-bit indices can tell apart.
    EXPECT_FALSE(VertBatch(1 << 20).HasRoomFor(65537));
}

TEST_F(VertBatchTest, AllocatesNothingInASteadyFrame)
{
    const SmartPtr<Texture2D> white = MakeTexture(1, 1, {~0u});
    const BatchTexture picture(white);
    uint64_t allocations = 0;
    for (int frame = 0; frame < 8; ++frame)
    {
        // The frame is run by hand because DrawFrame returns a vector, which may allocate. Each
        // round overwrites the count, so only the eighth frame matters and the earlier ones may
        // still grow their buffers.
        const uint64_t before = CountAllocations();
        GetRenderer().BeginFrame();
        for (int pass = 0; pass < 2; ++pass)
        {
            batch.Clear();
            // Alternates between textured and plain squares in five orders, so that sorting and
            // grouping are part of what is measured.
            for (int i = 0; i < 50; ++i)
                layer->AddTriangleFan(Quad(float(i), 0, 1, 1), i % 2 ? &picture : nullptr, nullptr, nullptr,
                                      BlendMode::Alpha, i % 5);
            layer->Draw(true);
        }
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
        allocations = CountAllocations() - before;
    }
    EXPECT_EQ(allocations, 0u);
}
