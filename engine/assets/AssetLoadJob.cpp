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
    MainThreadQueue::GetInstance().Post([loading = std::move(loading), self = SmartPtr<AssetLoadJob>(this)]
                                        { loading->OnJobFinished(*self); });
}
}
