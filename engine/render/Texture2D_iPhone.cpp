#include "engine/render/Texture2D_iPhone.h"

#include "engine/core/InvokeJob.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/core/WeakPtr.h"
#include "engine/render/DownScaleTextureLoader.h"
#include "engine/render/DrawingDevice.h"
#include "engine/render/MetalRenderer.h"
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
    // The source is shared and can outlive this texture, so the destructor has to remove both
    // handlers.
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
    const uint64_t frame = Timing::GetInstance().GetFrameNumber();
    const bool isFirstInFrame = std::exchange(lastUse, frame) != frame;
    if (!gpuTexture && MayWait())
    {
        // A drawing that grows gets another texture in each frame. Only the last one is worth the work.
        constexpr int FramesOfRest = 4;
        // Goes up at most once per frame, however many draws ask, so reading starts in the fifth
        // counted frame. Unload doesn't reset it: once past the limit, a changed picture is read
        // again without another rest.
        framesWithStandIn += isFirstInFrame;
        if (framesWithStandIn > FramesOfRest)
            StartReading();
        return standIn->GetGpuTexture();
    }
    if (!gpuTexture)
        Load();
    // Logged once in the texture's life, since nothing resets the flag.
    if (!gpuTexture && !std::exchange(isKnownToBeMissing, true))
        Log("{0} is missing in frame {1}", source->GetName(), frame);
    return gpuTexture;
}

// A pass into a texture may not be repeated, so it needs the picture now.
bool Texture2D_iPhone::MayWait() const
{
    // With pendingFormat set, the picture is already decoded and only the upload is left, so there
    // is nothing to wait for. Without workers nobody would do the reading.
    return standIn && !pendingFormat && !MetalRenderer::instance().isCapturing() &&
           GetWorkerPool().GetWorkerCount() > 0;
}

void Texture2D_iPhone::SetExpectedSize(int width, int height)
{
    // Once a picture has been read, its real size stands.
    if (IsLoaded())
        return;
    descriptor.width = uint16_t(width);
    descriptor.height = uint16_t(height);
    descriptor.nominalWidth = uint32_t(width);
    descriptor.nominalHeight = uint32_t(height);
}

// The worker fills a separate texture, so that this one only changes on the main thread.
void Texture2D_iPhone::StartReading()
{
    using VelloUI::Async::InvokeJob;
    if (beingRead || hasFailed)
        return;
    beingRead = SmartPtr<Texture2D_iPhone>(new Texture2D_iPhone(source, hasNoMipMaps));
    const auto finish = [read = beingRead, weak = WeakPtr<Texture2D_iPhone>(this)](auto&)
    {
        // By now this texture may be gone, or Load may have finished this reading and another may
        // have begun. The comparison keeps an old job from ending the newer one.
        if (const SmartPtr<Texture2D_iPhone> texture = weak.Lock(); texture && texture->beingRead == read)
            texture->FinishReading();
    };
    reader = MakeSmart<InvokeJob>([read = beingRead] { read->Read(); }, finish);
    GetWorkerPool().Submit(reader);
}

void Texture2D_iPhone::FinishReading()
{
    // Load can get here while the worker is still busy, and the other texture's pending data may
    // only be touched after the worker is done.
    std::exchange(reader, nullptr)->Wait();
    const SmartPtr<Texture2D_iPhone> read = std::exchange(beingRead, nullptr);
    // The source changed during the reading, so the result is dropped. hasFailed stays false, and
    // the next use can read again.
    if (std::exchange(isReadInVain, false))
        return;
    // Read sets pendingFormat only when it succeeds. ShowPictureOf then makes the other texture
    // upload and shares its GPU texture.
    if (read->pendingFormat)
        ShowPictureOf(*read);
    hasFailed = !gpuTexture;
}

void Texture2D_iPhone::Load()
{
    // Waits for a reading under way instead of decoding the same picture twice. If its result was
    // dropped, the code below reads anew.
    if (beingRead)
        FinishReading();
    if (gpuTexture || hasFailed)
        return;
    hasFailed = !pendingFormat && !Read();
    if (hasFailed)
        return;
    // The pointer is weak because the texture may be gone when the drawing thread gets to the
    // upload; the lock then keeps it alive until the end.
    RunOnDrawingThread(
        [texture = WeakPtr<Texture2D_iPhone>(this)]
        {
            if (const SmartPtr<Texture2D_iPhone> alive = texture.Lock())
                alive->Upload();
        });
}

// The descriptor and isPrepared stay as they are, so size and IsLoaded still answer for the last
// picture until the next load.
void Texture2D_iPhone::Unload()
{
    // A worker can't be stopped here, so FinishReading is told to drop what it brings.
    isReadInVain = bool(beingRead);
    pendingFormat = nullptr;
    pendingImage.Clear();
    convertedImage.reset();
    smallerLevels.clear();
    hasFailed = false;
    if (!gpuTexture)
        return;
    gpuTexture.reset();
    SetGPUMemoryEstimate(0);
}

void Texture2D_iPhone::OnRegionChanged(IntRectangle region)
{
    if (!ReplaceOnGpu(region))
        Unload();
}

// Uploads only what has changed. False if the picture on the GPU isn't a plain copy of the source's.
bool Texture2D_iPhone::ReplaceOnGpu(IntRectangle region)
{
    // Smaller levels would go on showing the old pixels, so only a texture without them is
    // patched.
    if (!gpuTexture || !hasNoMipMaps || region == TextureSource::WholeImage)
        return false;
    const AcquiredImage image(source);
    // If the formats differ, the GPU holds a converted copy that the source's pixels don't fit.
    if (!image || image->descriptor.pixelFormat != descriptor.pixelFormat ||
        image->descriptor.width != descriptor.width || image->descriptor.height != descriptor.height)
        return false;
    const std::span<const std::byte> pixels = image->GetImage(0, 0);
    const size_t pixelSize = descriptor.pixelFormat.BytesPerPixel();
    const size_t rowLength = pixelSize * descriptor.width;
    // The offset of the region's first pixel: with 4 bytes per pixel, a width of 256, left 10 and
    // top 2 it is 2 * 1024 + 40 = 2088. The rows stay rowLength apart, as they are taken from the
    // full picture.
    const size_t start = size_t(region.top) * rowLength + size_t(region.left) * pixelSize;
    return start < pixels.size() && gpuTexture->Replace(region.left, region.top, region.Width(), region.Height(),
                                                        pixels.subspan(start), rowLength);
}

void Texture2D_iPhone::ReleaseDeviceObjects()
{
    // Has to come before Unload, which resets gpuTexture. Textures that weren't on the GPU aren't
    // restored but load on their next use.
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
    // The smaller levels are made while reading, so the picture has to be read again.
    Unload();
}

void Texture2D_iPhone::ShowPictureOf(Texture2D_iPhone& other)
{
    if (gpuTexture || !other.GetGpuTexture())
        return;
    // Drops images that wait for upload and makes a reading under way count for nothing, as the
    // shared texture takes their place.
    Unload();
    gpuTexture = other.gpuTexture;
    descriptor = other.descriptor;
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

    // From here on the descriptor tells the format used on the GPU, which ReplaceOnGpu compares
    // with the source's.
    descriptor = image->descriptor;
    descriptor.pixelFormat = format->pixelFormat;
    descriptor.layers = 1;
    // A picture in the right format stays acquired until the upload. Otherwise only the converted
    // copy is kept, and the source's picture is let go when Read returns.
    if (format->pixelFormat == image->descriptor.pixelFormat)
        pendingImage = std::move(image);
    else if (!(convertedImage = ConvertTextureImage(*image.Get(), format->pixelFormat)))
    {
        LogOnce("{0}: the picture's pixel format ({1}, compression {2}) can't be shown here", source->GetName(),
                DescribeChannels(image->descriptor.pixelFormat), int(image->descriptor.pixelFormat.compression));
        return false;
    }
    MakeSmallerLevels(convertedImage ? *convertedImage : *pendingImage.Get());
    pendingFormat = format;
    isPrepared = true;
    return true;
}

void Texture2D_iPhone::MakeSmallerLevels(const TextureImage& image)
{
    constexpr size_t MaxLevels = 2; // pictures in atlases are so far apart that they don't mix up to here
    smallerLevels.clear();
    const TextureImage* larger = &image;
    // Each level is made from the one before it, and the loop ends early when ReducePicture
    // returns null.
    while (!hasNoMipMaps && larger && smallerLevels.size() < MaxLevels)
        if (std::unique_ptr<TextureImage> smaller = ReducePicture(*larger, 2); (larger = smaller.get()))
            smallerLevels.push_back(std::move(smaller));
}

void Texture2D_iPhone::Upload()
{
    // Moves everything out first, so that it is freed when Upload returns, even without a device.
    // A second queued upload finds no format and does nothing.
    const MTLFormatFinder::Entry* format = std::exchange(pendingFormat, nullptr);
    const AcquiredImage image = std::move(pendingImage);
    const std::unique_ptr<TextureImage> converted = std::move(convertedImage);
    const std::vector<std::unique_ptr<TextureImage>> smaller = std::exchange(smallerLevels, {});
    const std::shared_ptr<Gpu::Device>& device = GetDrawingDevice();
    if (!format || !device)
        return;
    lastUse = Timing::GetInstance().GetFrameNumber();

    // These spans only refer to the images above, which have to live until NewPicture has
    // returned. The largest level comes first.
    std::vector<std::span<const std::byte>> levels = {(converted ? converted.get() : image.Get())->GetImage(0, 0)};
    for (const std::unique_ptr<TextureImage>& level : smaller)
        levels.push_back(level->GetImage(0, 0));
    const int width = descriptor.width;
    const int height = descriptor.height;
    gpuTexture = device->NewPicture({.format = format->gpuFormat, .width = width, .height = height}, levels);
    hasFailed = !gpuTexture;
    if (hasFailed)
        return LogOnce("{0}: no texture of {1} x {2} pixels can be made of the picture", source->GetName(), width,
                       height);
    // Levels of 256, 128 and 64 pixels square at 4 bytes per pixel add up to 262144 + 65536 +
    // 16384 = 344064.
    size_t memory = 0;
    for (const std::span<const std::byte> level : levels)
        memory += level.size();
    SetGPUMemoryEstimate(uint32_t(memory));
}
}
