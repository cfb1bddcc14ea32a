#pragma once

#include "platform/gpu/Commands.h"

#include <functional>
#include <mutex>
#include <string>

namespace Gpu
{

struct Rectangle
{
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

struct DiscardedObject
{
    ResourceKind kind;
    uint32_t name;
};

// What a device needs from a graphics driver. Call everything but Discard on the drawing thread.
class Backend : public std::enable_shared_from_this<Backend>
{
public:
    virtual ~Backend() = default;

    // `shared` receives the buffer's memory if the driver can share it. Fixed bytes are copied at once.
    virtual uint32_t NewBuffer(size_t length, std::span<const std::byte> fixedBytes, std::byte*& shared) = 0;
    virtual uint32_t NewTexture(const TextureDescriptor& descriptor, int levelCount) = 0; // 0: the driver refused
    virtual void ReplaceTexture(const Texture& texture, int level, Rectangle area, const std::byte* pixels,
                                size_t bytesPerRow) = 0;
    virtual std::vector<std::byte> ReadTexture(const Texture& texture) = 0;
    virtual uint32_t NewSampler(const SamplerDescriptor& descriptor) = 0;

    virtual bool Supports(PixelFormat format) const = 0;
    virtual int MaxTextureSize() const = 0;

    // Null if the text has errors; `messages` is what the driver says about them.
    virtual std::shared_ptr<Resource> Compile(const Function& function, std::string& messages) = 0;
    virtual std::shared_ptr<Resource> Link(const Function& vertex, const Function& fragment, std::string& messages) = 0;

    virtual void BeginCommit() = 0; // also deletes discarded objects
    virtual void Play(const Pass& pass) = 0;
    virtual void Show(const Texture& picture, Surface& surface) = 0;
    virtual void FinishFrame() {} // after each frame, shown or not

    void Discard(DiscardedObject object);

    std::function<void(const Pass&)> watcher;
    std::string driverName;

protected:
    std::vector<DiscardedObject>& TakeDiscarded(); // valid until the next call

private:
    std::mutex mutex;
    std::vector<DiscardedObject> discarded;
    std::vector<DiscardedObject> taken;
};

std::shared_ptr<Backend> CreateGlBackend(Surface& surface, std::string& error);
std::shared_ptr<Backend> CreateRecordingBackend();

}
