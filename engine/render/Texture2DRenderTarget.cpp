/*
 * Makes textures to draw into. The GPU texture is created in the constructor, and again when
 * device objects are restored after a release. Each new one is marked as needing a redraw until a
 * capture ends, because its contents are undefined before that.
 */
#include "engine/render/Texture2DRenderTarget.h"

#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"

#include <algorithm>

namespace Tavrel
{
Texture2DRenderTarget::Texture2DRenderTarget(int width, int height)
{
    // The descriptor has 16 bits per side: 0 becomes 1 and 70000 becomes 65535, where a plain cast
    // would turn 70000 into 4464.
    descriptor.width = uint16_t(std::clamp(width, 1, 0xFFFF));
    descriptor.height = uint16_t(std::clamp(height, 1, 0xFFFF));
    SetWrap(TextureWrap::Clamp, TextureWrap::Clamp); // otherwise filtering would mix in the opposite edge
    RestoreDeviceObjects();
}

int Texture2DRenderTarget::BeginCapture(const Vector3&)
{
    return MetalRenderer::instance().captureFrameStart(gpuTexture);
}

void Texture2DRenderTarget::EndCapture(void*)
{
    MetalRenderer::instance().captureFrameEnd();
    isContentsLost = false;
}

void Texture2DRenderTarget::ReleaseDeviceObjects()
{
    gpuTexture.reset();
    SetGPUMemoryEstimate(0);
}

void Texture2DRenderTarget::RestoreDeviceObjects()
{
    const std::shared_ptr<Gpu::Device>& device = MetalRenderer::instance().device();
    // Without a device nothing is made, and a later restore can still do it.
    if (gpuTexture || !device)
        return;
    gpuTexture = device->NewTexture({Gpu::PixelFormat::Bgra8, GetWidth(), GetHeight(), true});
    isContentsLost = true;
    // Four bytes per pixel: 1024 x 512 gives 2097152.
    if (gpuTexture)
        SetGPUMemoryEstimate(uint32_t(GetWidth()) * uint32_t(GetHeight()) * 4);
}

SmartPtr<Texture2D> CreateRenderTarget(int width, int height)
{
    return MakeSmart<Texture2DRenderTarget>(width, height);
}

SmartPtr<Texture2D> CreateScreenRenderTarget()
{
    const IRenderer& renderer = GetRenderer();
    return CreateRenderTarget(renderer.GetViewportWidth(), renderer.GetViewportHeight());
}
}
