#pragma once

#include "engine/render/MetalRenderer.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/ui/core/UITextures.h"
#include "platform/app/Picture.h"
#include "tests/engine/render/RendererFixture.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <cstdlib>

namespace Tavrel
{
// Draws the interface into a picture. Set the environment variable PICTURE to save it to a file.
class InterfacePicture : public InterfaceFixture
{
protected:
    // Opens up the helpers of the other fixture, so that it can be a member here. TestBody is
    // defined only because a class without it is abstract; gtest doesn't run this object, so its
    // SetUp is called by hand.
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
        picture = CreateScreenRenderTarget()->GetGpuTexture();
        // The name is ignored: each texture that the interface asks for gets the same pattern.
        manager.GetTextures().provider = [this](const AsciiString&)
        {
            // 16 x 16 pixels, with a different colour in each quarter
            std::vector<uint32_t> pixels;
            // The middle 16 x 16 pixels have one colour, and the border of 8 pixels around them
            // has diagonal stripes, 4 pixels wide along a row. In the top row x = 3 gives 3 % 8 <
            // 4, the first stripe colour, and x = 4 the second.
            for (int i = 0; i < 32 * 32; ++i)
            {
                const int x = i % 32, y = i / 32;
                const bool isBorder = x < 8 || y < 8 || x >= 24 || y >= 24;
                pixels.push_back(isBorder ? (x + y) % 8 < 4 ? 0xFF404040 : 0xFFFFC040 : 0xFF80C0FF);
            }
            return renderer.MakeTexture(32, 32, pixels);
        };
    }

    void Resize(int width, int height)
    {
        // The viewport comes first, as the new target is made for the size of the screen. The
        // frames let the layout follow before the next drawing.
        GetRenderer().SetViewport({0, 0, width, height});
        picture = CreateScreenRenderTarget()->GetGpuTexture();
        RunFrames(3);
    }

    ComponentScreen& ShowGallery(const AsciiString& name) // a screen of tests/content
    {
        const AsciiString file = name + ".uiscreen";
        const auto text = MakeFolderRoot(PROJECT_FOLDER "/tests/content/ui/screens", true)->Load(file);
        EXPECT_TRUE(text) << file.CString();
        // The interface reads from its own root, so the text is copied there. If the file is
        // missing, the test has failed already and an empty screen stands in, so that Show has
        // something to load.
        AddFile("interfacetest/screens/" + file, text ? AsText(*text) : "<screen/>");
        return Show(name);
    }

    size_t Draw()
    {
        passes = renderer.DrawFrame(
            [&]
            {
                MetalRenderer::instance().captureFrameStart(picture);
                manager.DrawAllLayers();
                MetalRenderer::instance().captureFrameEnd();
            });
        // Adds up the draws of all passes: two passes with 3 and 2 draws give 5.
        size_t draws = 0;
        for (const Gpu::Pass& pass : passes)
            draws += pass.draws.size();
        // Each call writes to the same path, so in a test with several drawings the file is for
        // the last one.
        if (const char* file = std::getenv("PICTURE"))
        {
            const std::vector<std::byte> pixels = picture->ReadPixels();
            App::WritePicture(file, picture->Width(), picture->Height(), pixels);
        }
        return draws;
    }

    Colour At(int x, int y) const { return {Renderer::PixelOf(*picture, x, y)}; }

    // Declared before the passes and the picture, so it is destroyed after them.
    Renderer renderer;
    std::vector<Gpu::Pass> passes; // of the last drawing
    std::shared_ptr<Gpu::Texture> picture;
};
}
