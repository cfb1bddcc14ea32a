#pragma once

#include "platform/gpu/CommandQueue.h"

#include <functional>

namespace Gpu
{

// Makes everything that drawing needs. All operations, and Commit, belong to the thread that created the device.
class Device : public std::enable_shared_from_this<Device>
{
public:
    // None, with a sentence for the player, when the surface's context is missing or too old.
    static std::shared_ptr<Device> Create(Surface& surface, std::string& error);

    // Draws nothing and needs no graphics driver; tests look at the passes that arrive.
    static std::shared_ptr<Device> CreateRecording();

    // Called with each pass when it is committed.
    void WatchPasses(std::function<void(const Pass&)> watcher);

    std::shared_ptr<CommandQueue> NewCommandQueue();

    std::shared_ptr<Buffer> NewBuffer(size_t length);                    // to be filled at any time
    std::shared_ptr<Buffer> NewBuffer(std::span<const std::byte> bytes); // with fixed contents

    // Undefined pixels. None for a format or size that the driver can't hold.
    std::shared_ptr<Texture> NewTexture(const TextureDescriptor& descriptor);
    bool Supports(PixelFormat format) const;
    int MaxTextureSize() const;

    std::shared_ptr<Sampler> NewSampler(const SamplerDescriptor& descriptor);

    // Translates and compiles a shader source. Messages have a line each, with file and line; a library that comes
    // with messages has warnings only.
    std::shared_ptr<Library> NewLibrary(std::string_view source, std::string_view fileName, std::string& messages);

    // None, with the reason, when a function is missing or the layout lacks an attribute that the shader reads.
    std::shared_ptr<Pipeline> NewPipeline(const PipelineDescriptor& descriptor, std::string& error);

    const std::string& DriverName() const;

private:
    explicit Device(std::shared_ptr<Backend> player) : backend(std::move(player)) {}

    std::shared_ptr<Backend> backend;
};

}
