#pragma once

#include "platform/gpu/CommandQueue.h"

#include <functional>

namespace Gpu
{

// Creates everything that drawing needs. Use it, and Commit, only on the thread that created it.
class Device : public std::enable_shared_from_this<Device>
{
public:
    // Null if the surface's context is missing or too old; `error` is a sentence for the player.
    static std::shared_ptr<Device> Create(Surface& surface, std::string& error);

    // Draws nothing and needs no graphics driver; tests inspect the passes.
    static std::shared_ptr<Device> CreateRecording();

    // Called with each pass when it is committed.
    void WatchPasses(std::function<void(const Pass&)> watcher);

    std::shared_ptr<CommandQueue> NewCommandQueue();

    std::shared_ptr<Buffer> NewBuffer(size_t length);                    // can be written at any time
    std::shared_ptr<Buffer> NewBuffer(std::span<const std::byte> bytes); // with fixed contents

    // Its pixels are undefined. Null if the driver doesn't support the format or size.
    std::shared_ptr<Texture> NewTexture(const TextureDescriptor& descriptor);
    // A texture with these pixels, without gaps between rows. Each further level has half the size of the one before,
    // for drawing the picture smaller. Null also if a level has too few bytes.
    std::shared_ptr<Texture> NewPicture(const TextureDescriptor& descriptor,
                                        std::span<const std::span<const std::byte>> levels);
    bool Supports(PixelFormat format) const;
    int MaxTextureSize() const;

    std::shared_ptr<Sampler> NewSampler(const SamplerDescriptor& descriptor);

    // Translates and compiles a shader source. Each line of `messages` names file and line. If there is a library all
    // the same, they are only warnings.
    std::shared_ptr<Library> NewLibrary(std::string_view source, std::string_view fileName, std::string& messages);

    // Null, with the reason in `error`, if a function is missing or the layout lacks an attribute that the shader
    // reads.
    std::shared_ptr<Pipeline> NewPipeline(const PipelineDescriptor& descriptor, std::string& error);

    const std::string& DriverName() const;

private:
    explicit Device(std::shared_ptr<Backend> player) : backend(std::move(player)) {}

    std::shared_ptr<Texture> NewTexture(const TextureDescriptor& descriptor, int levelCount);

    std::shared_ptr<Backend> backend;
};

}
