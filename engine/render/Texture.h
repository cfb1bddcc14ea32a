/*
 * Declares the state that textures share: a descriptor for derived classes to fill in, filters and
 * wrap modes, and an estimate of the GPU memory in use. Derived classes report that estimate
 * whenever they create or drop their GPU texture, which keeps the total over all textures up to
 * date.
 */
#pragma once

#include "engine/core/RefCountedBase.h"
#include "engine/render/DeviceResource.h"
#include "engine/render/TextureImage.h"

namespace Tavrel
{
enum class TextureFilter : int
{
    Nearest,
    Linear,
    NearestOfNearestMipmap,
    LinearOfNearestMipmap,
    NearestBetweenMipmaps,
    LinearBetweenMipmaps,
    Default // the renderer's
};

enum class TextureWrap : int
{
    Repeat,
    Clamp
};

// The base of all textures on the GPU: description, sampling and memory use
class Texture : public RefCountedBase, public DeviceResource
{
public:
    ~Texture() override;

    const TextureDescriptor& GetDescriptor() const { return descriptor; }
    int GetWidth() const { return descriptor.width; }
    int GetHeight() const { return descriptor.height; }

    // Sampling
    virtual void SetSampler(TextureFilter newMinFilter, TextureFilter newMagFilter);
    void SetWrap(TextureWrap horizontal, TextureWrap vertical);
    TextureFilter GetMinFilter() const { return minFilter; }
    TextureFilter GetMagFilter() const { return magFilter; }
    TextureWrap GetHorizontalWrap() const { return horizontalWrap; }
    TextureWrap GetVerticalWrap() const { return verticalWrap; }

    // Memory in bytes
    uint32_t GetGPUMemoryEstimate() const { return memoryEstimate; }
    static int64_t GetTotalGPUMemory(); // total of all textures

protected:
    // Each level of the hierarchy adds its own offset to the order: a Texture2D made with 0 passes
    // 1 here, and DeviceResource gets 3.
    explicit Texture(int order = 0) : DeviceResource(order + 2) {}

    // Replaces the previous estimate instead of adding to it; 0 takes the texture out of the
    // total.
    void SetGPUMemoryEstimate(uint32_t bytes);

    TextureDescriptor descriptor;

private:
    TextureFilter minFilter = TextureFilter::Default;
    TextureFilter magFilter = TextureFilter::Default;
    TextureWrap horizontalWrap = TextureWrap::Repeat;
    TextureWrap verticalWrap = TextureWrap::Repeat;
    uint32_t memoryEstimate = 0;
};
}
