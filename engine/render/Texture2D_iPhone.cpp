#include "engine/render/Texture2D_iPhone.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/core/WeakPtr.h"
#include "engine/render/DrawingDevice.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/TextureCrop.h"
#include "engine/render/TextureSourceScaler.h"
#include "platform/gpu/Device.h"

namespace Tavrel::iPhone
{
namespace
{
SmartPtr<TextureSource> Wrap(const SmartPtr<TextureSource>& source, RescaleMode mode)
{
    if (mode == RescaleMode::Pad)
        return MakeSmart<TextureCrop>(source, TextureCrop::Mode::PowerOfTwoAbove);
    return MakeSmart<TextureSourceScaler>(source);
}

size_t GetBytesPerRow(const MTLFormatFinder::Entry& format, int width, int height, size_t size)
{
    if (!format.pixelFormat.IsCompressed())
        return size / size_t(height);
    const size_t blockSize = format.gpuFormat == Gpu::PixelFormat::Etc2Rgb ? 8 : 16;
    return size_t(width + 3) / 4 * blockSize;
}
}

SmartPtr<Texture2D> Texture2D_iPhone::Create(const SmartPtr<TextureSource>& source, bool hasNoMipMaps,
                                             RescaleMode rescaleMode, bool loadNow)
{
    if (!source)
        return nullptr;
    const SmartPtr<Texture2D> texture(new Texture2D_iPhone(Wrap(source, rescaleMode), hasNoMipMaps));
    if (loadNow)
        texture->Load();
    return texture;
}

Texture2D_iPhone::Texture2D_iPhone(SmartPtr<TextureSource> wrappedSource, bool hasNoMipMaps)
    : source(std::move(wrappedSource)), hasNoMipMaps(hasNoMipMaps)
{
    source->changed.Add({this, &Texture2D_iPhone::Unload});
    source->regionChanged.Add({this, &Texture2D_iPhone::OnRegionChanged});
}

Texture2D_iPhone::~Texture2D_iPhone()
{
    source->changed.Remove({this, &Texture2D_iPhone::Unload});
    source->regionChanged.Remove({this, &Texture2D_iPhone::OnRegionChanged});
}

AsciiString Texture2D_iPhone::Describe() const { return "Texture2D(" + source->Describe() + ")"; }

const std::shared_ptr<Gpu::Texture>& Texture2D_iPhone::GetGpuTexture()
{
    lastUse = Timing::GetInstance().GetFrameNumber();
    if (!gpuTexture)
        Load();
    return gpuTexture;
}

void Texture2D_iPhone::Load()
{
    if (gpuTexture || hasFailed)
        return;
    hasFailed = !pendingFormat && !Read();
    if (hasFailed)
        return;
    RunOnDrawingThread(
        [texture = WeakPtr<Texture2D_iPhone>(this)]
        {
            if (const SmartPtr<Texture2D_iPhone> alive = texture.Lock())
                alive->Upload();
        });
}

void Texture2D_iPhone::Unload()
{
    pendingFormat = nullptr;
    pendingImage.Clear();
    convertedImage.reset();
    hasFailed = false;
    if (!gpuTexture)
        return;
    gpuTexture.reset();
    SetGPUMemoryEstimate(0);
}

void Texture2D_iPhone::ReleaseDeviceObjects()
{
    isToBeRestored = gpuTexture != nullptr;
    Unload();
}

void Texture2D_iPhone::RestoreDeviceObjects()
{
    if (std::exchange(isToBeRestored, false))
        Load();
}

void Texture2D_iPhone::SetNoMipMaps(bool isWithout)
{
    if (hasNoMipMaps == isWithout)
        return;
    hasNoMipMaps = isWithout;
    Unload();
}

void Texture2D_iPhone::ShowPictureOf(Texture2D_iPhone& other)
{
    if (gpuTexture || !other.GetGpuTexture())
        return;
    Unload();
    gpuTexture = other.gpuTexture;
    descriptor = other.descriptor;
    hasAlpha = other.hasAlpha;
    isPrepared = true;
    SetGPUMemoryEstimate(other.GetGPUMemoryEstimate());
}

bool Texture2D_iPhone::Read()
{
    AcquiredImage image(source);
    if (!image)
        return false;
    const MTLFormatFinder::Entry* format = MTLFormatFinder::GetInstance().Find(image->descriptor.pixelFormat);
    if (!format)
        return false;

    descriptor = image->descriptor;
    descriptor.pixelFormat = format->pixelFormat;
    descriptor.layers = 1;
    hasAlpha = HasChannel(format->pixelFormat, ChannelId::A);
    if (format->pixelFormat == image->descriptor.pixelFormat)
        pendingImage = std::move(image);
    else if (!(convertedImage = ConvertTextureImage(*image.Get(), format->pixelFormat)))
    {
        LogOnce("{0}: the picture's pixel format ({1}, compression {2}) can't be shown here", source->GetName(),
                DescribeChannels(image->descriptor.pixelFormat), int(image->descriptor.pixelFormat.compression));
        return false;
    }
    pendingFormat = format;
    isPrepared = true;
    return true;
}

void Texture2D_iPhone::Upload()
{
    const MTLFormatFinder::Entry* format = std::exchange(pendingFormat, nullptr);
    const AcquiredImage image = std::move(pendingImage);
    const std::unique_ptr<TextureImage> converted = std::move(convertedImage);
    const std::shared_ptr<Gpu::Device>& device = GetDrawingDevice();
    if (!format || !device)
        return;
    lastUse = Timing::GetInstance().GetFrameNumber();

    const int width = descriptor.width;
    const int height = descriptor.height;
    const std::span<const std::byte> pixels = (converted ? converted.get() : image.Get())->GetImage(0, 0);
    if (pixels.empty() || height == 0)
        return;
    gpuTexture = device->NewTexture({.format = format->gpuFormat, .width = width, .height = height});
    if (!gpuTexture || !gpuTexture->Replace(pixels, GetBytesPerRow(*format, width, height, pixels.size())))
    {
        LogOnce("{0}: no texture of {1} x {2} pixels can be made of the picture", source->GetName(), width, height);
        gpuTexture.reset();
        hasFailed = true;
        return;
    }
    const bool hasMipMaps = !hasNoMipMaps && !format->pixelFormat.IsCompressed();
    SetGPUMemoryEstimate(uint32_t(hasMipMaps ? pixels.size() * 4 / 3 : pixels.size()));
}
}
