#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/core/Vector.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureSource.h"

#include <array>

namespace Gpu
{
class Texture;
}

namespace Tavrel
{
// What to do with a picture whose size isn't a power of two.
enum class RescaleMode : int
{
    Pad,
    Scale // leaves every size that the GPU takes
};

// A flat picture on the GPU: loaded from a source, or a render target that is drawn into. Main thread.
class Texture2D : public Texture
{
public:
    static constexpr int StageCount = 3;

    // None when the source gives no picture.
    static SmartPtr<Texture2D> Create(const SmartPtr<TextureSource>& source, RescaleMode rescaleMode);

    ~Texture2D() override;

    virtual AsciiString Describe() const { return "<Texture base class>(Not overloaded!)"; }
    virtual uint32_t GetSourceIdentity() const { return 0; }

    // On the GPU
    virtual const std::shared_ptr<Gpu::Texture>& GetGpuTexture() = 0; // loads it first; may be none
    virtual void Load() {}
    virtual void Unload() {}
    virtual bool IsLoaded() const { return false; }

    // The stages are what the next draw reads; other numbers are ignored.
    void Bind(int stage);
    static void Unbind(int stage);
    static Texture2D* GetBound(int stage);

    // Render targets: what is drawn between begin and end goes into the texture.
    virtual bool IsRenderTarget() const { return false; }
    virtual int BeginCapture(const Vector3&) { return 0; } // 1 when drawing may start
    virtual void EndCapture(void*) {}
    virtual bool NeedsRedraw() const { return false; } // its contents were never drawn, or are out of date
    virtual void MarkNeedsRedraw() {}

protected:
    explicit Texture2D(int order = 0) : Texture(order + 1) {}

private:
    static std::array<Texture2D*, StageCount> stages;
};
}
