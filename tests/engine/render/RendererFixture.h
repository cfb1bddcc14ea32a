#pragma once

#include "engine/core/Colour.h"
#include "engine/core/Matrix44.h"
#include "engine/core/Vertex.h"
#include "engine/render/BatchTexture.h"
#include "platform/gpu/View.h"

#include <gtest/gtest.h>

// The engine's renderer on an off-screen window of 64 x 32 pixels. Uses the interface's projection: in pixels, x to the
// right, y down.
class RendererFixture : public testing::Test
{
protected:
    static constexpr int Width = 64;
    static constexpr int Height = 32;

    void SetUp() override;
    void TearDown() override;

    static void SetProjection(int width, int height);

    // Draws a frame with the function, and returns its passes.
    std::vector<Gpu::Pass> DrawFrame(const std::function<void()>& draw);

    // The colour of a pixel in the window or a texture: 0xAARRGGBB.
    static uint32_t PixelOf(const Gpu::Texture& texture, int x, int y);
    uint32_t Pixel(int x, int y) const;

    static Tavrel::SmartPtr<Tavrel::Texture2D> MakeTexture(int width, int height, const std::vector<uint32_t>& pixels);
    static std::array<Tavrel::Vertex, 4> Quad(float x, float y, float width, float height,
                                              Tavrel::Colour colour = Tavrel::ColourWhite);
};
