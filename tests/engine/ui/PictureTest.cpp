#include "platform/app/Picture.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UITextures.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <cstdlib>

namespace Tavrel
{
class InterfacePicture : public InterfaceFixture
{
protected:
    struct Renderer : RendererFixture
    {
        using RendererFixture::DrawFrame;
        using RendererFixture::MakeTexture;
        using RendererFixture::PixelOf;
        using RendererFixture::SetUp;
        void TestBody() override {}
    };

    void SetUp() override
    {
        renderer.SetUp();
        const SmartPtr<Texture2D> target = CreateRenderTarget(800, 600);
        picture = target->GetGpuTexture();
        manager.GetTextures().provider = [this](const AsciiString&)
        {
            // Sixteen pixels a side, of which each quarter has a colour of its own
            std::vector<uint32_t> pixels;
            for (int i = 0; i < 32 * 32; ++i)
            {
                const int x = i % 32, y = i / 32;
                const bool isBorder = x < 8 || y < 8 || x >= 24 || y >= 24;
                pixels.push_back(isBorder ? (x + y) % 8 < 4 ? 0xFF404040 : 0xFFFFC040 : 0xFF80C0FF);
            }
            return renderer.MakeTexture(32, 32, pixels);
        };
    }

    size_t Draw()
    {
        const auto passes = renderer.DrawFrame(
            [&]
            {
                MetalRenderer::instance().captureFrameStart(picture);
                manager.DrawAllLayers();
                MetalRenderer::instance().captureFrameEnd();
            });
        size_t draws = 0;
        for (const Gpu::Pass& pass : passes)
            draws += pass.draws.size();
        if (const char* file = std::getenv("PICTURE"))
        {
            const std::vector<std::byte> pixels = picture->ReadPixels();
            App::WritePicture(file, 800, 600, pixels);
        }
        return draws;
    }

    Colour At(int x, int y) const { return {Renderer::PixelOf(*picture, x, y)}; }

    Renderer renderer;
    std::shared_ptr<Gpu::Texture> picture;
};

TEST_F(InterfacePicture, ShowsAScreenFromItsFile)
{
    ShowContents(
        "<component type='ComponentQuad' Id='back'><property name='width' value='800'/>"
        "  <property name='height' value='600'/><property name='colour' value='40,40,80'/>"
        "  <property name='colourBottomLeft' value='255,0,0'/></component>"
        "<component type='ComponentWindow' Id='window'><property name='position' value='50,50,0'/>"
        "  <property name='width' value='300'/><property name='height' value='200'/>"
        "  <property name='texture' value='frame.png'/>"
        "  <component type='ComponentQuad' Id='sticking out'><property name='position' value='250,150,0'/>"
        "    <property name='colour' value='0,255,0'/></component></component>"
        "<component type='ComponentClipper' Id='clipper'><property name='position' value='400,50,0'/>"
        "  <property name='width' value='200'/><property name='height' value='200'/>"
        "  <component type='ComponentClippingBounds' Id='clippingBounds'><property name='width' value='200'/>"
        "    <property name='height' value='200'/><property name='clippingHullShape' value='ellipse'/></component>"
        "  <component type='ComponentTexture' Id='picture'><property name='width' value='200'/>"
        "    <property name='height' value='200'/><property name='texture' value='p.png'/>"
        "    <property name='texCoordSize' value='4,4'/></component></component>"
        "<component type='ComponentFlow' Id='flow'><property name='position' value='50,350,0'/>"
        "  <property name='width' value='700'/><property name='height' value='200'/>"
        "  <property name='contentAlignment' value='0.5,0.5'/>"
        "  <component type='ComponentSprite' Id='a'><property name='texture' value='s.png'/>"
        "    <property name='spriteSheetColumns' value='2'/><property name='spriteSheetRows' value='2'/>"
        "    <property name='spriteSheetFrameCount' value='-1'/><property name='spriteSheetCurrentFrame' value='3'/>"
        "  </component>"
        "  <component type='ComponentQuad' Id='b'><property name='rotation' value='0,0,30'/></component>"
        "  <component type='ComponentButton' Id='c'><property name='texture' value='b.png'/>"
        "    <property name='width' value='200'/><property name='colourBoost' value='0.5,0,0,0'/></component>"
        "</component>");
    Draw();
    EXPECT_EQ(At(700, 10).Blue(), 80);
    EXPECT_EQ(At(320, 220), ColourGreen);
    EXPECT_NE(At(360, 220), ColourGreen); // cut off by the window
}
TEST_F(InterfacePicture, DrawsAgainWhatHasntChanged)
{
    std::string boxes;
    for (int i = 0; i < 100; ++i)
        boxes += "<component type='ComponentQuad' Id='q" + std::to_string(i) +
                 "'><property name='width' value='50'/>"
                 "<property name='position' value='" +
                 std::to_string(i % 10 * 60) + "," + std::to_string(i / 10 * 10) + ",0'/></component>";
    ComponentScreen& screen = ShowContents(boxes);
    EXPECT_LE(Draw(), 2u);
    EXPECT_EQ(At(25, 0), ColourWhite);
    static_cast<ComponentVisual*>(screen.FindChild("q0"))->colour = ColourRed;
    RunFrames();
    EXPECT_LE(Draw(), 2u);
    EXPECT_EQ(At(25, 5), ColourRed);
    EXPECT_EQ(At(85, 5), ColourWhite);
}

TEST_F(InterfacePicture, ShowsDrawingsAndLayers)
{
    manager.GetTextures().provider = {};
    AddFile("half.svg", "<svg viewBox='0 0 10 10'><rect x='0' y='0' width='5' height='10' fill='#ff0000'/></svg>");
    manager.FindLayer(1)->isRenderTarget = true;
    AddScreen("inner",
              "<component type='ComponentTexture' Id='drawing'><property name='texture' value='half.svg'/>"
              "<property name='position' value='400,300,0'/></component>"
              "<component type='ComponentRenderTarget' Id='shown'><property name='position' value='400,300,0'/>"
              "<property name='renderTargetLayerName' value='menu'/></component>");
    Show("inner");
    AddScreen("outer", "<component type='ComponentTexture' Id='layer'><property name='texture' value='@menu'/>"
                       "<property name='layerName' value='top'/></component>");
    Show("outer");
    Draw();
    RunFrames();
    Draw();
    EXPECT_EQ(At(425, 350), Colour(0)); // where the layer itself would be
    EXPECT_EQ(At(25, 50), ColourRed);
    EXPECT_EQ(At(75, 50), Colour(0));
}
}
