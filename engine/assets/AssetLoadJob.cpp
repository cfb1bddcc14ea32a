#include "engine/assets/AssetLoadJob.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel::Bundle
{
// This thread gives all its references to the queue, so that asset and result are destroyed on the main thread.
void AssetLoadJob::Run()
{
    SmartPtr<BundleAsset> loading = asset.Lock();
    if (!loading)
        return;
    result = loading->Read();
    Deliver(std::move(loading));
}

// Uploading a large asset takes a good part of a frame, so only a few are delivered in each. The rest keeps its order:
// a figure comes after its pictures.
void AssetLoadJob::Deliver(SmartPtr<BundleAsset> loading)
{
    constexpr int MaxLargeOnes = 2;
    MainThreadQueue::GetInstance().Post(
        [loading = std::move(loading), self = SmartPtr<AssetLoadJob>(this)]() mutable
        {
            if (largeOnesInFrame >= MaxLargeOnes)
                return self->Deliver(std::move(loading));
            largeOnesInFrame += loading->IsLarge();
            loading->OnJobFinished(*self);
        });
}
}
