#pragma once

#include "engine/core/WorkerPool.h"
#include "engine/render/MTLFormatFinder.h"
#include "engine/render/Texture2D.h"

namespace Tavrel::iPhone
{
// A texture whose pixels come from a source. It loads on first use, and again after the source has changed.
class Texture2D_iPhone final : public Texture2D
{
public:
    // Null without a source. With `loadNow` the picture is read at once, otherwise when it is first drawn.
    static SmartPtr<Texture2D> Create(const SmartPtr<TextureSource>& source, bool hasNoMipMaps, RescaleMode rescaleMode,
                                      bool loadNow);

    ~Texture2D_iPhone() override;

    AsciiString Describe() const override;
    uint32_t GetSourceIdentity() const override { return source ? source->GetIdentity() : 0; }

    bool Read(); // decodes the picture on any thread; Load then only uploads it
    const std::shared_ptr<Gpu::Texture>& GetGpuTexture() override;
    void Load() override;
    void Unload() override;
    bool IsLoaded() const override { return isPrepared; }

    void SetNoMipMaps(bool isWithout); // takes effect at the next load
    // Lets workers read the picture. Until they have done so, the stand-in is drawn: the same picture at another size.
    // Without a stand-in, the first draw reads the picture and waits for it.
    void SetStandIn(SmartPtr<Texture2D> texture) { standIn = std::move(texture); }
    void SetExpectedSize(int width, int height);    // for those who ask before the picture is read
    void ShowPictureOf(Texture2D_iPhone& other);    // `other` must have loaded the same file
    uint64_t GetLastUse() const { return lastUse; } // the last frame that drew or loaded it

    void ReleaseDeviceObjects() override;
    void RestoreDeviceObjects() override;

private:
    Texture2D_iPhone(SmartPtr<TextureSource> wrappedSource, bool hasNoMipMaps);

    void MakeSmallerLevels(const TextureImage& image);
    bool MayWait() const;
    void StartReading();
    void FinishReading();
    void Upload();
    void OnRegionChanged(IntRectangle region);
    bool ReplaceOnGpu(IntRectangle region);

    SmartPtr<TextureSource> source;
    std::shared_ptr<Gpu::Texture> gpuTexture;

    // Ready for the GPU: the source's own picture or a converted copy
    AcquiredImage pendingImage;
    std::unique_ptr<TextureImage> convertedImage;
    std::vector<std::unique_ptr<TextureImage>> smallerLevels; // for drawing it at less than half its size
    const MTLFormatFinder::Entry* pendingFormat = nullptr;

    SmartPtr<Texture2D> standIn;
    int framesWithStandIn = 0;
    SmartPtr<PoolTask> reader; // while a worker reads the picture
    SmartPtr<Texture2D_iPhone> beingRead;
    bool isReadInVain = false; // unloaded meanwhile

    bool hasNoMipMaps;
    bool isPrepared = false;
    bool hasFailed = false; // then it waits until the source changes
    bool isKnownToBeMissing = false;
    bool isToBeRestored = false; // it was on the GPU when the device was lost
    uint64_t lastUse = 0;
};
}
