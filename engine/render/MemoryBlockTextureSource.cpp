/*
 * Keeps a picture's pixels in memory, or fetches them from a backing source when memory has none.
 * One semaphore guards both: it is held for the length of a call, for the life of a pin, or from
 * CreateImage until DestroyImage. It doesn't know its owner, so a thread that asks again while it
 * holds the lock waits for itself. PageOut turns the pixels into a backing file, and PageIn copies
 * them back.
 */
#include "engine/render/MemoryBlockTextureSource.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/render/TextureLoader.h"
#include "engine/render/TextureWriter.h"

#include <atomic>

namespace Tavrel
{
namespace
{
size_t GetPixelSize(const TextureDescriptor& descriptor)
{
    return descriptor.pixelFormat.BytesPerPixel() * descriptor.width * descriptor.height;
}

class Held
{
public:
    explicit Held(Semaphore& semaphore) : semaphore(semaphore) { semaphore.Wait(); }
    ~Held() { semaphore.Signal(); }
    Held(const Held&) = delete;
    Held& operator=(const Held&) = delete;

private:
    Semaphore& semaphore;
};
}

MemoryBlockTextureSource::Pin::Pin(SmartPtr<MemoryBlockTextureSource> pinned) : source(std::move(pinned))
{
    if (source)
        source->guard.Wait();
}

MemoryBlockTextureSource::Pin::~Pin()
{
    if (source)
        source->guard.Signal();
}

// Empty, too, while the pixels are paged out: a pin doesn't fetch them, and PageIn waits for the
// same lock, so call it before pinning.
std::span<std::byte> MemoryBlockTextureSource::Pin::GetPixels() const
{
    return source ? std::span<std::byte>(source->memory.pixels) : std::span<std::byte>();
}

std::span<const std::byte> MemoryBlockTextureSource::MemoryImage::GetImage(int layer, int level) const
{
    return layer == 0 && level == 0 ? std::span<const std::byte>(pixels) : std::span<const std::byte>();
}

MemoryBlockTextureSource::MemoryBlockTextureSource(const TextureDescriptor& descriptor)
{
    memory.descriptor = descriptor;
    memory.pixels.resize(GetPixelSize(descriptor));
}

MemoryBlockTextureSource::MemoryBlockTextureSource(const TextureDescriptor& descriptor,
                                                   std::span<const std::byte> pixels)
{
    memory.descriptor = descriptor;
    memory.pixels.assign(pixels.begin(), pixels.end());
}

MemoryBlockTextureSource::MemoryBlockTextureSource(SmartPtr<TextureSource> backing) : backing(std::move(backing)) {}

void MemoryBlockTextureSource::SetPixels(std::span<const std::byte> newPixels)
{
    {
        const Held held(guard);
        backing.Reset();
        memory.pixels.assign(newPixels.begin(), newPixels.end());
    }
    // Only after the lock is released, or a listener that reads the picture at once would wait for
    // ever.
    NotifyRegionChanged(WholeImage);
}

void MemoryBlockTextureSource::SetBacking(SmartPtr<TextureSource> newBacking)
{
    const Held held(guard);
    memory.pixels = {};
    backing = std::move(newBacking);
}

void MemoryBlockTextureSource::PageIn()
{
    const Held held(guard);
    if (!memory.pixels.empty() || !backing)
        return;
    const AcquiredImage image(backing);
    if (!image || image->descriptor.pixelFormat.IsCompressed())
        return;
    const std::span<const std::byte> pixels = image->GetImage(0, 0);
    memory.pixels.assign(pixels.begin(), pixels.end());
    memory.descriptor = image->descriptor;
    // Only layer 0 at level 0 was copied.
    memory.descriptor.layers = 1;
    memory.descriptor.mipmaps = 1;
}

bool MemoryBlockTextureSource::PageOut(const AsciiString& path)
{
    static std::atomic<int> lastSerial;
    static const FileSystem::RootId temporaryRoot = HashName("engine");

    const Held held(guard);
    const AsciiString name = path.IsEmpty() ? Format("MemoryBlockTextureSource{0}.tex", ++lastSerial) : path;
    // Saving comes first, so that backing and pixels change only once the file is written. Without
    // pixels there is nothing to save.
    if (memory.pixels.empty() ||
        !FileSystem::GetInstance().Save(name, TextureWriter::WriteTex3Format(memory), temporaryRoot))
        return false;
    backing = CreateTextureLoaderFromFile(name, temporaryRoot);
    memory.pixels = {};
    return true;
}

// Stays locked until the image is released.
TextureImage* MemoryBlockTextureSource::CreateImage()
{
    guard.Wait();
    if (!memory.pixels.empty())
        return &memory;
    if (TextureImage* image = backing ? backing->AcquireImage() : nullptr)
    {
        memory.descriptor = image->descriptor;
        return image;
    }
    // Without an image there is nothing to release later, so the lock must be given back here.
    guard.Signal();
    return nullptr;
}

void MemoryBlockTextureSource::DestroyImage(TextureImage* image)
{
    // Anything but our own memory came from the backing. That can't have been replaced since,
    // because SetPixels, SetBacking and PageOut wait for the lock.
    if (image != &memory)
        backing->ReleaseImage(image);
    guard.Signal();
}
}
