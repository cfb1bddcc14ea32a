/*
 * Stands in for a driver: it gives each new object a number and leaves the pixels alone. Buffers,
 * textures, samplers, shaders and programs share one counter that starts at 1.
 */
#include "platform/gpu/Backend.h"

namespace Gpu
{

namespace
{

// Hands out names and draws nothing; only the device's watcher sees the passes.
class RecordingBackend final : public Backend
{
public:
    RecordingBackend() { driverName = "none"; }

    // The memory pointer stays as the caller set it, since there is no driver memory to share.
    uint32_t NewBuffer(size_t, std::span<const std::byte>, std::byte*&) override { return ++lastName; }
    uint32_t NewTexture(const TextureDescriptor&, int) override { return ++lastName; }
    void ReplaceTexture(const Texture&, int, Rectangle, const std::byte*, size_t) override {}
    std::vector<std::byte> ReadTexture(const Texture&) override { return {}; }
    uint32_t NewSampler(const SamplerDescriptor&) override { return ++lastName; }

    bool Supports(PixelFormat) const override { return true; }
    int MaxTextureSize() const override { return 16384; }

    // The resource holds a reference to this backend, so the backend must itself be owned by a
    // shared_ptr.
    std::shared_ptr<Resource> Compile(const Function&, std::string&) override
    {
        return std::make_shared<Resource>(shared_from_this(), ResourceKind::Shader, ++lastName);
    }
    std::shared_ptr<Resource> Link(const Function&, const Function&, std::string&) override
    {
        return std::make_shared<Resource>(shared_from_this(), ResourceKind::Program, ++lastName);
    }

    // No driver objects stand behind the names, so the discarded ones are taken and dropped.
    void BeginCommit() override { TakeDiscarded(); }
    void Play(const Pass&) override {}
    void Show(const Texture&, Surface& surface) override { surface.Swap(); }

private:
    uint32_t lastName = 0;
};

}

std::shared_ptr<Backend> CreateRecordingBackend() { return std::make_shared<RecordingBackend>(); }

}
