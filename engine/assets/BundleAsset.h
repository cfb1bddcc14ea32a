#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"
#include "engine/core/Mutex.h"

#include <atomic>

namespace Tavrel::Bundle
{
class AssetLoadJob;
class BundleAssetReference;

// A file that is loaded while somebody uses it: a texture, a model, an animation or a sound, with one set of settings.
// All who name the same file and settings share it. Users are counted by AssetUse: the first one's coming starts a job
// that loads the file, the last one's going unloads it. Both are told on the main thread.
class BundleAsset : public RefCountedBase
{
public:
    enum class LoadState : int
    {
        Unloaded,
        Loading,
        Loaded,
        Unloading
    };

    explicit BundleAsset(const AsciiString& key);
    ~BundleAsset() override;

    const AsciiString& GetFileName() const { return fileName; }
    LoadState GetLoadState() const { return loadState; }
    bool IsLoaded() const { return loadState == LoadState::Loaded; }
    bool HasError() const { return hasError; } // it is loaded, but there was no such file, or nothing of use in it
    int GetUserCount() const { return userCount; }

    void WaitForLoad();                        // main thread
    SmartPtr<RefCountedBase> WaitForContent(); // for jobs that need it: what it will hold once it is loaded

    Event<BundleAsset&> loaded;
    Event<BundleAsset&> unloaded;

    // An entity for the tree of bundles that names this file with its settings
    virtual SmartPtr<BundleAssetReference> MakeReference() const = 0;

protected:
    // Reads the file on a worker, with nothing but what never changes. Nothing when it is of no use.
    virtual SmartPtr<RefCountedBase> Read() const = 0;
    // What it holds from now on, on the main thread
    virtual SmartPtr<RefCountedBase> TakeOver(SmartPtr<RefCountedBase> read) const { return read; }
    virtual bool IsLarge() const { return false; } // taking it over costs a good part of a frame
    virtual void OnUnload() {}

    template <typename T>
    SmartPtr<T> GetContent() const // nothing until it is loaded; main thread
    {
        return StaticCast<T>(content);
    }

private:
    friend class AssetLoadJob;
    friend class AssetUse;

    void AddUser();
    void RemoveUser();
    void OnJobFinished(AssetLoadJob& finished);
    void Finish(AssetLoadJob& finished);
    SmartPtr<AssetLoadJob> GetJob() const;

    const AsciiString fileName;
    mutable Mutex mutex; // over what follows
    std::atomic<LoadState> loadState = LoadState::Unloaded;
    std::atomic<int> userCount = 0;
    std::atomic<bool> hasError = false;
    SmartPtr<AssetLoadJob> job; // until its end was told
    SmartPtr<RefCountedBase> content;
};
}
