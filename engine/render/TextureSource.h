#pragma once

#include "engine/core/Event.h"
#include "engine/core/SmartPtr.h"
#include "engine/render/TextureImage.h"

#include <climits>

namespace Tavrel
{
// Provides a picture on request, and reports changes. Sources can be stacked, each processing another's picture. Use a
// source on one thread at a time.
class TextureSource : public RefCountedBase
{
public:
    static constexpr IntRectangle WholeImage{0, 0, INT_MAX, INT_MAX};

    Event<> changed; // fetch the picture again
    Event<IntRectangle> regionChanged;

    void NotifyChanged() { changed(); }
    void NotifyRegionChanged(IntRectangle region) { regionChanged(region); }

    // The picture, or null. Give each one back with ReleaseImage.
    virtual TextureImage* AcquireImage() = 0;
    virtual void ReleaseImage(TextureImage* image) = 0;

    virtual uint32_t GetIdentity() const { return 0; }
    virtual AsciiString Describe() const { return "Base TextureSource class (not overridden!)"; }
    virtual AsciiString GetName() const { return Describe(); }
};

// Creates its picture on first use, and keeps it while somebody uses it.
class CachedTextureSource : public TextureSource
{
public:
    TextureImage* AcquireImage() override;
    void ReleaseImage(TextureImage* image) override;

protected:
    virtual TextureImage* CreateImage() = 0; // null if it fails
    virtual void DestroyImage(TextureImage* image) = 0;

private:
    TextureImage* cachedImage = nullptr;
    int useCount = 0;
};

// Holds a source's picture during its lifetime.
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
    TextureImage* Detach(); // the caller has to give it back

    const TextureImage* Get() const { return image; }
    const TextureImage* operator->() const { return image; }
    explicit operator bool() const { return image != nullptr; }

private:
    SmartPtr<TextureSource> source;
    TextureImage* image = nullptr;
};
}
