#pragma once

#include "engine/core/Event.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/TextureImage.h"

#include <climits>

namespace Tavrel
{
// Hands out a picture on request, and tells when it changed. Sources may be stacked, each working on another's picture.
// One source is used from one thread at a time.
class TextureSource : public RefCountedBase
{
public:
    static constexpr IntRectangle WholeImage{0, 0, INT_MAX, INT_MAX};

    Event<> changed; // the picture must be fetched again
    Event<IntRectangle> regionChanged;

    void NotifyChanged() { changed(); }
    void NotifyRegionChanged(IntRectangle region) { regionChanged(region); }

    // The picture, or none. Each one that is handed out comes back through ReleaseImage.
    virtual TextureImage* AcquireImage() = 0;
    virtual void ReleaseImage(TextureImage* image) = 0;

    virtual uint32_t GetIdentity() const { return 0; }
    virtual AsciiString Describe() const { return "Base TextureSource class (not overridden!)"; }
    virtual AsciiString GetName() const { return Describe(); }
};

// Builds its picture when it is first asked for, and keeps it while somebody has it.
class CachedTextureSource : public TextureSource
{
public:
    TextureImage* AcquireImage() override;
    void ReleaseImage(TextureImage* image) override;

protected:
    virtual TextureImage* CreateImage() = 0; // none when it fails
    virtual void DestroyImage(TextureImage* image) = 0;

private:
    TextureImage* cachedImage = nullptr;
    int useCount = 0;
};

// Borrows a source's picture for as long as it lives.
class AcquiredImage
{
public:
    AcquiredImage() = default;
    explicit AcquiredImage(SmartPtr<TextureSource> source) { Reset(std::move(source)); }
    AcquiredImage(AcquiredImage&& other) noexcept
        : source(std::move(other.source)), image(std::exchange(other.image, nullptr))
    {
    }
    AcquiredImage& operator=(AcquiredImage other) noexcept
    {
        std::swap(source, other.source);
        std::swap(image, other.image);
        return *this;
    }
    ~AcquiredImage() { Clear(); }

    void Reset(SmartPtr<TextureSource> newSource);
    void Clear() { Reset(nullptr); }
    TextureImage* Detach(); // the caller gives it back to the source

    const TextureImage* Get() const { return image; }
    const TextureImage* operator->() const { return image; }
    explicit operator bool() const { return image != nullptr; }

private:
    SmartPtr<TextureSource> source;
    TextureImage* image = nullptr;
};
}
