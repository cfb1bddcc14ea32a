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
// What to do with a picture whose size isn't a power of two
enum class RescaleMode : int
{
    Pad,
    Scale // keeps every size that the GPU supports
};

// A picture on the GPU: loaded from a source, or a render target. Main thread.
class Texture2D : public Texture
{
public:
    static constexpr int StageCount = 3;

    // Null if the source has no picture.
    static SmartPtr<Texture2D> Create(const SmartPtr<TextureSource>& source, RescaleMode rescaleMode);

    ~Texture2D() override;

    virtual AsciiString Describe() const { return "<Texture base class>(Not overloaded!)"; }
    virtual uint32_t GetSourceIdentity() const { return 0; }

    // On the GPU
    virtual const std::shared_ptr<Gpu::Texture>& GetGpuTexture() = 0; // loads it first; may be null
    virtual void Load() {}
    virtual void Unload() {}
    virtual bool IsLoaded() const { return false; }

    // For the next draw; other stages are ignored.
    void Bind(int stage);
    static void Unbind(int stage);
    static Texture2D* GetBound(int stage);

    // Render targets: draws between begin and end go into the texture.
    virtual bool IsRenderTarget() const { return false; }
    virtual int BeginCapture(const Vector3&) { return 0; } // 1: you may draw
    virtual void EndCapture(void*) {}
    virtual bool NeedsRedraw() const { return false; } // its contents are missing or out of date
    virtual void MarkNeedsRedraw() {}

protected:
    explicit Texture2D(int order = 0) : Texture(order + 1) {}

private:
    static std::array<Texture2D*, StageCount> stages;
};
}
