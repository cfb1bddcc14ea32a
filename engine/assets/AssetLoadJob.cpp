#include "engine/assets/AssetLoadJob.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel::Bundle
{
// The queue gets the only references that this thread has, so that asset and result end on the main thread.
void AssetLoadJob::Run()
{
    SmartPtr<BundleAsset> loading = asset.Lock();
    if (!loading)
        return;
    result = loading->Read();
    Deliver(std::move(loading));
}

// Only a few large assets arrive in a frame, because it takes the main thread some time to bring them to the GPU. The
// rest waits in its order: a figure comes after its pictures.
void AssetLoadJob::Deliver(SmartPtr<BundleAsset> loading)
{
    constexpr int MostLargeOnes = 2;
    MainThreadQueue::GetInstance().Post(
        [loading = std::move(loading), self = SmartPtr<AssetLoadJob>(this)]() mutable
        {
            if (largeOnesInFrame >= MostLargeOnes)
                return self->Deliver(std::move(loading));
            largeOnesInFrame += loading->IsLarge();
            loading->OnJobFinished(*self);
        });
}
}
