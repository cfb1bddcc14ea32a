#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Loads pictures in a reduced size, for devices with small screens. The reduced picture comes with the bundle or is
// kept in the cache folder, with a digest of the original file that says whether it is still valid.
class DownScaleTextureLoader final : public CachedTextureSource
{
public:
    DownScaleTextureLoader(SmartPtr<TextureSource> original, const AsciiString& path, int divisor);
    static AsciiString GetReducedPath(const AsciiString& path, int divisor);

    uint32_t GetIdentity() const override { return original->GetIdentity(); }
    AsciiString Describe() const override { return "(DownScaleTextureLoader)" + original->Describe(); }

protected:
    TextureImage* CreateImage() override;
    void DestroyImage(TextureImage* image) override;

private:
    TextureImage* FindReduced(std::span<const std::byte> digest);

    SmartPtr<TextureSource> original;
    AsciiString path;
    AsciiString cachePath;
    int divisor;
    SmartPtr<TextureSource> cached;        // source of the image: the cached file or the original
    std::unique_ptr<TextureImage> reduced; // the image, if it has just been made
};

// Each pixel is the mean of a square of the original's pixels, `divisor` wide. Null for compressed and tiny pictures,
// which keep their size.
std::unique_ptr<TextureImage> ReducePicture(const TextureImage& original, int divisor);

// The picture in a file, reduced if that is allowed and the divisor is above 1. Null if there is no such file.
SmartPtr<TextureSource> MakeTextureSource(const AsciiString& path, bool mayDownScale, int divisor);
}
