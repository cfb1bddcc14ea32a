#include "tests/engine/render/RendererFixture.h"

#include "engine/core/FileRoots.h"
#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "platform/gpu/OffscreenSurface.h"

#include <cstring>

using namespace Tavrel;

namespace
{
// Created once, because loading the shaders takes longer than all tests together.
struct Graphics
{
    std::unique_ptr<Gpu::Surface> surface;
    std::shared_ptr<Gpu::Device> device;
    std::unique_ptr<Gpu::View> view;
};

class PixelTexture final : public Texture2D
{
public:
    PixelTexture(int width, int height, std::span<const std::byte> pixels)
        : texture(MetalRenderer::instance().device()->NewTexture({Gpu::PixelFormat::Bgra8, width, height, false}))
    {
        SetSampler(TextureFilter::Nearest, TextureFilter::Nearest);
        EXPECT_TRUE(texture->Replace(pixels, size_t(width) * 4));
    }

    const std::shared_ptr<Gpu::Texture>& GetGpuTexture() override { return texture; }
    void ReleaseDeviceObjects() override {}
    void RestoreDeviceObjects() override {}

private:
    std::shared_ptr<Gpu::Texture> texture;
};

Graphics& GetGraphics(Gpu::Size size)
{
    static auto* graphics = new Graphics;
    if (graphics->view)
        return *graphics;
    std::string error;
    graphics->surface = Gpu::CreateOffscreenSurface(size, error);
    graphics->device = graphics->surface ? Gpu::Device::Create(*graphics->surface, error) : nullptr;
    if (!graphics->device)
        return *graphics;
    graphics->view = std::make_unique<Gpu::View>(*graphics->device, *graphics->surface);
    return *graphics;
}

// Tests that run the whole program leave the renderer with a different window.
void StartRenderer(const Graphics& graphics)
{
    if (MetalRenderer::instance().device() == graphics.device)
        return;
    MetalRenderer::instance().setup_view(*graphics.view);
    ASSERT_TRUE(GetRenderer().Initialise());
}
}

void RendererFixture::SetUp()
{
    ASSERT_TRUE(GetGraphics({Width, Height}).view) << "no graphics driver";
    FileSystem::GetInstance().Unmount("shaders"); // other tests may have unmounted all
    FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "shaders", 1);
    StartRenderer(GetGraphics({}));
    IRenderer& renderer = GetRenderer();
    renderer.SetCullMode(CullMode::None);
    renderer.SetDepthTest(false);
    renderer.SetDepthWrite(false);
    MetalShaderManager::GetInstance().ResetMatrices();
}

void RendererFixture::TearDown() { GetGraphics({}).device->WatchPasses({}); }

void RendererFixture::SetProjection(int width, int height)
{
    const float w = float(width);
    const float h = float(height);
    MetalShaderManager::GetInstance().SetProjectionMatrix(
        {{2 / w, 0, 0, 0, 0, -2 / h, 0, 0, 0, 0, 1 / 1001.0f, 0, -1, 1, 1 / 1001.0f, 1}});
}

std::vector<Gpu::Pass> RendererFixture::DrawFrame(const std::function<void()>& draw)
{
    std::vector<Gpu::Pass> passes;
    GetGraphics({}).device->WatchPasses([&passes](const Gpu::Pass& pass) { passes.push_back(pass); });
    IRenderer& renderer = GetRenderer();
    renderer.BeginFrame();
    SetProjection(Width, Height);
    draw();
    renderer.EndFrame();
    renderer.Unlock();
    GetGraphics({}).device->WatchPasses({});
    return passes;
}

uint32_t RendererFixture::PixelOf(const Gpu::Texture& texture, int x, int y)
{
    const std::vector<std::byte> pixels = texture.ReadPixels();
    const std::byte* p = pixels.data() + 4 * size_t(y * texture.Width() + x);
    return Colour::FromBytes(uint8_t(p[0]), uint8_t(p[1]), uint8_t(p[2]), uint8_t(p[3])).value;
}

uint32_t RendererFixture::Pixel(int x, int y) const { return PixelOf(*GetGraphics({}).view->Picture(), x, y); }

SmartPtr<Texture2D> RendererFixture::MakeTexture(int width, int height, const std::vector<uint32_t>& pixels)
{
    return MakeSmart<PixelTexture>(width, height, std::as_bytes(std::span(pixels)));
}

std::array<Vertex, 4> RendererFixture::Quad(float x, float y, float width, float height, Colour colour)
{
    const Vector4 c = colour.ToFloats();
    return {{{{x, y, 0}, {0, 0}, c, {}},
             {{x + width, y, 0}, {1, 0}, c, {}},
             {{x + width, y + height, 0}, {1, 1}, c, {}},
             {{x, y + height, 0}, {0, 1}, c, {}}}};
}
