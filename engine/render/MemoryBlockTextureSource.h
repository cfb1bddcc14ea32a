#pragma once

#include "engine/core/Semaphore.h"
#include "engine/render/TextureSource.h"

namespace Tavrel
{
// A picture in memory that the program writes into. It can give up its pixels to a temporary file, and take them from
// another source. Whoever reads or writes the pixels has them alone; others wait.
class MemoryBlockTextureSource final : public CachedTextureSource
{
public:
    // Writing is safe while one lives. Don't make one on a thread that has the picture, or another pin of it, already.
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

    void SetPixels(std::span<const std::byte> newPixels); // and tells that the picture changed
    void SetBacking(SmartPtr<TextureSource> newBacking);  // drops the pixels

    void PageIn();                              // takes the pixels of the backing, unless they are compressed
    bool PageOut(const AsciiString& path = {}); // into a temporary file; false leaves the pixels where they are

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
