#pragma once

#include "engine/render/Texture2D.h"

namespace Tavrel
{
// A texture to draw into, between BeginCapture and EndCapture. Like all textures it starts with the top row, so nothing
// needs to be turned upside down.
class Texture2DRenderTarget final : public Texture2D
{
public:
    Texture2DRenderTarget(int width, int height);

    AsciiString Describe() const override { return "Texture2D_RenderTarget()"; }
    const std::shared_ptr<Gpu::Texture>& GetGpuTexture() override { return gpuTexture; }
    bool IsLoaded() const override { return true; }

    bool IsRenderTarget() const override { return true; }
    int BeginCapture(const Vector3&) override; // 0 without a device
    void EndCapture(void*) override;
    bool NeedsRedraw() const override { return isContentsLost; }
    void MarkNeedsRedraw() override { isContentsLost = true; }

    void ReleaseDeviceObjects() override;
    void RestoreDeviceObjects() override;

private:
    std::shared_ptr<Gpu::Texture> gpuTexture;
    bool isContentsLost = true;
};

SmartPtr<Texture2D> CreateRenderTarget(int width, int height);
SmartPtr<Texture2D> CreateScreenRenderTarget(); // as large as the renderer's viewport
}
