/*
 * Counts the users of a cached picture, and pairs each acquired picture with the source that takes
 * it back.
 */
#include "engine/render/TextureSource.h"

namespace Tavrel
{
TextureImage* CachedTextureSource::AcquireImage()
{
    // A failed creation leaves the count at 0, so the next call tries again.
    if (useCount == 0)
        cachedImage = CreateImage();
    if (cachedImage)
        ++useCount;
    return cachedImage;
}

void CachedTextureSource::ReleaseImage(TextureImage* image)
{
    if (!image || image != cachedImage || --useCount > 0)
        return;
    DestroyImage(std::exchange(cachedImage, nullptr));
}

void AcquiredImage::Reset(SmartPtr<TextureSource> newSource)
{
    if (newSource == source)
        return;
    TextureImage* newImage = newSource ? newSource->AcquireImage() : nullptr;
    // After the swaps, the new names hold the old pair, which is then released.
    std::swap(source, newSource);
    std::swap(image, newImage);
    if (newImage)
        newSource->ReleaseImage(newImage);
}

TextureImage* AcquiredImage::Detach()
{
    source.Reset();
    return std::exchange(image, nullptr);
}
}
