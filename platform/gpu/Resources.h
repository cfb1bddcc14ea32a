#pragma once

#include "platform/gpu/Types.h"

#include <span>
#include <vector>

namespace Gpu
{

class Backend;

// The device's object behind a resource. The last reference may go on any thread: the name is handed to the drawing
// thread, which deletes the object at its next commit.
class Resource
{
public:
    Resource(const Resource&) = delete;
    Resource& operator=(const Resource&) = delete;

    uint32_t Name() const { return name; }

protected:
    enum class Kind : uint8_t
    {
        Buffer,
        Texture,
        Sampler,
        Program
    };

    Resource(std::shared_ptr<Backend> owner, Kind resourceKind, uint32_t objectName);
    ~Resource();

    std::shared_ptr<Backend> backend;

private:
    friend class Backend;

    uint32_t name;
    Kind kind;
};

// Memory that both sides see. Draws read what it holds when their command buffer is committed, so it may be filled
// after it was bound. Vertices and indices may share one buffer.
class Buffer final : public Resource
{
public:
    Buffer(std::shared_ptr<Backend> owner, size_t length, std::span<const std::byte> fixedContents);
    ~Buffer();

    std::byte* Contents() const { return contents; }
    size_t Length() const { return length; }

    // True when the contents were given at creation and never change.
    bool IsFixed() const { return isFixed; }
    // False when the graphics driver can't share its memory; the contents are then copied at each commit.
    bool IsShared() const { return copy == nullptr; }

private:
    size_t length;
    bool isFixed;
    std::byte* contents = nullptr;
    std::unique_ptr<std::byte[]> copy;
};

class Texture final : public Resource
{
public:
    Texture(std::shared_ptr<Backend> owner, uint32_t objectName, const TextureDescriptor& description);

    int Width() const { return descriptor.width; }
    int Height() const { return descriptor.height; }
    PixelFormat Format() const { return descriptor.format; }
    bool IsRenderTarget() const { return descriptor.isRenderTarget; }

    // Replaces all pixels, or a rectangle of them. For block formats bytesPerRow counts a row of blocks, and only the
    // whole texture can be replaced. False when the bytes are too few or the rectangle lies outside.
    bool Replace(std::span<const std::byte> pixels, size_t bytesPerRow);
    bool Replace(int x, int y, int width, int height, std::span<const std::byte> pixels, size_t bytesPerRow);

    // The pixels as red, green, blue, alpha, from the top row; waits for the drawing before it. Empty for block and
    // depth formats.
    std::vector<std::byte> ReadPixels() const;

private:
    TextureDescriptor descriptor;
};

class Sampler final : public Resource
{
public:
    Sampler(std::shared_ptr<Backend> owner, uint32_t objectName, const SamplerDescriptor& description);

    const SamplerDescriptor& Descriptor() const { return descriptor; }

private:
    SamplerDescriptor descriptor;
};

}
