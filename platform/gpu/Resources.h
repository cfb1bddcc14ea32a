#pragma once

#include "platform/gpu/Types.h"

#include <span>
#include <vector>

namespace Gpu
{

class Backend;

enum class ResourceKind : uint8_t
{
    Buffer,
    Texture,
    Sampler,
    Shader,
    Program
};

// The driver's object behind a resource. The last reference can be dropped on any thread; the drawing thread deletes
// the object with its next commit.
class Resource
{
public:
    Resource(std::shared_ptr<Backend> owner, ResourceKind resourceKind, uint32_t objectName);
    ~Resource();
    Resource(const Resource&) = delete;
    Resource& operator=(const Resource&) = delete;

    uint32_t Name() const { return name; }

protected:
    std::shared_ptr<Backend> backend;

private:
    uint32_t name;
    ResourceKind kind;
};

// Memory shared with the GPU. Draws use the contents at the time of the commit, so it can be filled after it has been
// bound. Vertices and indices can share a buffer.
class Buffer final : public Resource
{
public:
    Buffer(std::shared_ptr<Backend> owner, uint32_t objectName, size_t size, std::byte* sharedMemory,
           bool hasFixedBytes);

    std::byte* Contents() const { return contents; } // write only; null for fixed contents
    size_t Length() const { return length; }

    // The driver can't share its memory, so each commit that uses the buffer copies the contents.
    bool NeedsUpload() const { return copy != nullptr; }

private:
    size_t length;
    std::unique_ptr<std::byte[]> copy;
    std::byte* contents;
};

class Texture final : public Resource
{
public:
    Texture(std::shared_ptr<Backend> owner, uint32_t objectName, const TextureDescriptor& description);

    int Width() const { return descriptor.width; }
    int Height() const { return descriptor.height; }
    PixelFormat Format() const { return descriptor.format; }
    bool IsRenderTarget() const { return descriptor.isRenderTarget; }

    // Replaces all pixels, or a rectangle of them. For block formats, bytesPerRow refers to a row of blocks, and only
    // the whole texture can be replaced. Returns false if there are too few bytes or the rectangle is outside.
    bool Replace(std::span<const std::byte> pixels, size_t bytesPerRow);
    bool Replace(int x, int y, int width, int height, std::span<const std::byte> pixels, size_t bytesPerRow);

    // Returns red, green, blue and alpha of each pixel, starting with the top row. Waits for earlier draws. Empty for
    // block and depth formats.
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

// The size of a row of pixels or blocks, in bytes
struct PixelLayout
{
    size_t bytesPerUnit = 4;
    int unitSize = 1; // 4 for formats with blocks of 4 x 4 pixels

    size_t RowLength(int width) const { return static_cast<size_t>((width + unitSize - 1) / unitSize) * bytesPerUnit; }
    int RowCount(int height) const { return (height + unitSize - 1) / unitSize; }
};

PixelLayout LayoutOf(PixelFormat format);

}
