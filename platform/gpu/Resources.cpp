/*
 * Ties driver objects to the lifetime of C++ objects and checks pixel transfers before they reach
 * the backend. Each resource keeps its backend alive and, when destroyed, only reports its name
 * there, because the driver may be called on the drawing thread alone.
 */
#include "platform/gpu/Resources.h"

#include "platform/gpu/Backend.h"

namespace Gpu
{

Resource::Resource(std::shared_ptr<Backend> owner, ResourceKind resourceKind, uint32_t objectName)
    : backend(std::move(owner)), name(objectName), kind(resourceKind)
{
}

Resource::~Resource() { backend->Discard({kind, name}); }

// There are three cases: shared memory is used directly, fixed bytes leave no pointer to write to,
// and otherwise a zeroed copy is allocated. The members' order in the class matters, since
// contents is set from copy.
Buffer::Buffer(std::shared_ptr<Backend> owner, uint32_t objectName, size_t size, std::byte* sharedMemory,
               bool hasFixedBytes)
    : Resource(std::move(owner), ResourceKind::Buffer, objectName), length(size),
      copy(sharedMemory || hasFixedBytes ? nullptr : std::make_unique<std::byte[]>(size)),
      contents(copy ? copy.get() : sharedMemory)
{
}

Texture::Texture(std::shared_ptr<Backend> owner, uint32_t objectName, const TextureDescriptor& description)
    : Resource(std::move(owner), ResourceKind::Texture, objectName), descriptor(description)
{
}

bool Texture::Replace(std::span<const std::byte> pixels, size_t bytesPerRow)
{
    return Replace(0, 0, Width(), Height(), pixels, bytesPerRow);
}

bool Texture::Replace(int x, int y, int width, int height, std::span<const std::byte> pixels, size_t bytesPerRow)
{
    // Subtracting x from the width, rather than adding it to the argument, can't overflow once x
    // is known not to be negative.
    bool isInside = x >= 0 && y >= 0 && width > 0 && height > 0 && width <= Width() - x && height <= Height() - y;
    PixelLayout layout = LayoutOf(Format());
    bool isWhole = width == Width() && height == Height();
    if (!isInside || Format() == PixelFormat::Depth32 || (layout.unitSize > 1 && !isWhole))
        return false;

    size_t rowLength = layout.RowLength(width);
    size_t fullRows = static_cast<size_t>(layout.RowCount(height) - 1);
    // The last row needs no padding. An Rgba8 area of 10 x 3 pixels with 64 bytes per row has rows
    // of 40 bytes and needs 2 * 64 + 40 = 168. The first two tests keep the division from a zero
    // divisor and the subtraction from wrapping around.
    bool hasEnough =
        bytesPerRow >= rowLength && pixels.size() >= rowLength && (pixels.size() - rowLength) / bytesPerRow >= fullRows;
    if (hasEnough)
        backend->ReplaceTexture(*this, 0, {x, y, width, height}, pixels.data(), bytesPerRow);
    return hasEnough;
}

std::vector<std::byte> Texture::ReadPixels() const
{
    bool isReadable = LayoutOf(Format()).unitSize == 1 && Format() != PixelFormat::Depth32;
    return isReadable ? backend->ReadTexture(*this) : std::vector<std::byte>();
}

Sampler::Sampler(std::shared_ptr<Backend> owner, uint32_t objectName, const SamplerDescriptor& description)
    : Resource(std::move(owner), ResourceKind::Sampler, objectName), descriptor(description)
{
}

// Gives bytes per unit, then the unit's side in pixels. An Etc2Rgb row 10 pixels wide has 3
// blocks, so 24 bytes.
PixelLayout LayoutOf(PixelFormat format)
{
    switch (format)
    {
    case PixelFormat::A8: return {1, 1};
    case PixelFormat::Rgb565:
    case PixelFormat::Rgb5A1:
    case PixelFormat::Rgba4: return {2, 1};
    case PixelFormat::Etc2Rgb: return {8, 4};
    case PixelFormat::Etc2Rgba:
    case PixelFormat::Astc4x4: return {16, 4};
    case PixelFormat::Rgba8:
    case PixelFormat::Bgra8:
    case PixelFormat::Depth32: return {4, 1};
    }
    return {};
}

}
