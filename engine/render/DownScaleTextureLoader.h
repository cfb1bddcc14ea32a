#pragma once

#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Loads a picture at a part of its size, for devices with small screens. The reduced picture comes with the bundle, or
// is kept in the cache folder; beside it lies a digest of the original's file, and it is used while that is the same.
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
    SmartPtr<TextureSource> cached;        // what gives the image: the file in the cache or the original,
    std::unique_ptr<TextureImage> reduced; // or none, for an image that was just made
};

// Each pixel is the mean of as many of the original as the divisor squared. None for compressed and tiny pictures,
// which stay as large as they are.
std::unique_ptr<TextureImage> ReducePicture(const TextureImage& original, int divisor);

// The picture of a file, reduced when that is allowed and the divisor is above 1. None when there is no such file.
SmartPtr<TextureSource> MakeTextureSource(const AsciiString& path, bool mayDownScale, int divisor);
}
