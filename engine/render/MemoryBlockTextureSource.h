#pragma once

#include "engine/core/Semaphore.h"
#include "engine/render/TextureSource.h"

namespace Tavrel
{
// A picture in memory that the program writes into. It can move its pixels to a temporary file, or take them from
// another source. Only one thread at a time can read or write the pixels; others wait.
class MemoryBlockTextureSource final : public CachedTextureSource
{
public:
    // Locks the pixels for writing. A thread that already holds the picture, or a pin of it, must not create another.
    class Pin
    {
    public:
        Pin() = default;
        explicit Pin(SmartPtr<MemoryBlockTextureSource> source);
        Pin(Pin&& other) noexcept = default;
        Pin& operator=(Pin other) noexcept
        {
            std::swap(source, other.source);
            return *this;
        }
        ~Pin();

        explicit operator bool() const { return bool(source); }
        std::span<std::byte> GetPixels() const; // empty without a source

    private:
        SmartPtr<MemoryBlockTextureSource> source;
    };

    explicit MemoryBlockTextureSource(const TextureDescriptor& descriptor); // all zero
    MemoryBlockTextureSource(const TextureDescriptor& descriptor, std::span<const std::byte> pixels);
    explicit MemoryBlockTextureSource(SmartPtr<TextureSource> backing);

    void SetPixels(std::span<const std::byte> newPixels); // also reports the change
    void SetBacking(SmartPtr<TextureSource> newBacking);  // drops the pixels

    void PageIn();                              // copies the backing's pixels, unless they are compressed
    bool PageOut(const AsciiString& path = {}); // moves the pixels to a temporary file; changes nothing if that fails

    AsciiString Describe() const override { return "<MemoryBlockTextureSource>"; }

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    struct MemoryImage final : TextureImage
    {
        std::span<const std::byte> GetImage(int layer, int level) const override;
        std::vector<std::byte> pixels;
    };

    MemoryImage memory;
    SmartPtr<TextureSource> backing;
    Semaphore guard{1, 1};
};
}
