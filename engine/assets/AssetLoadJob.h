#pragma once

#include "engine/assets/BundleAsset.h"
#include "engine/core/WeakPtr.h"
#include "engine/core/WorkerPool.h"

namespace Tavrel::Bundle
{
// Reads an asset's file on a worker and hands the result to the asset on the main thread.
class AssetLoadJob final : public PoolTask
{
public:
    explicit AssetLoadJob(BundleAsset& asset) : asset(&asset) {}
    ~AssetLoadJob() override { Finish(); }

    static void BeginFrame() { largeOnesInFrame = 0; }

    // Once it has ended
    const SmartPtr<RefCountedBase>& GetResult() const { return result; }
    SmartPtr<RefCountedBase> TakeResult() { return std::exchange(result, nullptr); }

private:
    void Run() override;
    void Deliver(SmartPtr<BundleAsset> loading);

    static inline int largeOnesInFrame = 0;
    const WeakPtr<BundleAsset> asset;
    SmartPtr<RefCountedBase> result;
};
}
