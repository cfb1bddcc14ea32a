/*
 * Runs an asset through its load states as users come and go. The first user submits a job, whose
 * result is taken over on the main thread, either when the queue delivers it or earlier in
 * WaitForLoad. The last user cancels the job and drops the content. The mutex guards the state,
 * and a job's identity tells whether its result is still wanted.
 */
#include "engine/assets/BundleAsset.h"

#include "engine/assets/AssetLoadJob.h"
#include "engine/core/MainThreadQueue.h"

namespace Tavrel::Bundle
{
BundleAsset::BundleAsset(const AsciiString& key) : fileName(key) {}
BundleAsset::~BundleAsset() = default;

void BundleAsset::AddUser()
{
    const MutexLock lock(mutex);
    // Further users share the job or content that the first one caused.
    if (++userCount > 1)
        return;
    loadState = LoadState::Loading;
    job = MakeSmart<AssetLoadJob>(*this);
    GetWorkerPool().Submit(job);
}

void BundleAsset::RemoveUser()
{
    const MutexLock lock(mutex);
    if (--userCount > 0)
        return;
    loadState = LoadState::Unloading;
    if (const SmartPtr<AssetLoadJob> running = std::exchange(job, nullptr))
        running->Cancel();
    content.Reset();
    hasError = false;
    OnUnload();
    loadState = LoadState::Unloaded;
    // The last user may leave on any thread, so the event goes through the queue. The captured
    // pointer keeps the asset alive until then.
    MainThreadQueue::GetInstance().Post([asset = SmartPtr<BundleAsset>(this)] { asset->unloaded(*asset); });
}

SmartPtr<AssetLoadJob> BundleAsset::GetJob() const
{
    const MutexLock lock(mutex);
    return job;
}

SmartPtr<RefCountedBase> BundleAsset::WaitForContent()
{
    if (const SmartPtr<AssetLoadJob> running = GetJob())
        running->Wait();
    const MutexLock lock(mutex);
    // Before the takeover the content is still in the job; afterwards TakeResult has emptied the
    // job and it is in the asset.
    return job && !IsLoaded() ? job->GetResult() : content;
}

void BundleAsset::WaitForLoad()
{
    if (const SmartPtr<AssetLoadJob> running = GetJob())
        Finish(*running);
}

void BundleAsset::OnJobFinished(AssetLoadJob& finished)
{
    // Also true if the asset has been requested again since, because it then has a newer job.
    if (GetJob() != &finished) // the asset was unloaded meanwhile
    {
        finished.TakeResult();
        return;
    }
    // Does nothing if WaitForLoad was quicker; the event below is still due then.
    Finish(finished);
    {
        // Released before the event fires, because handlers may call methods that lock it.
        const MutexLock lock(mutex);
        job.Reset();
    }
    loaded(*this);
}

void BundleAsset::Finish(AssetLoadJob& finished)
{
    finished.Wait();
    const MutexLock lock(mutex);
    if (job != &finished || IsLoaded())
        return;
    content = TakeOver(finished.TakeResult());
    // A failed read still ends in Loaded, so nobody waits for it forever.
    hasError = !content;
    loadState = LoadState::Loaded;
}
}
