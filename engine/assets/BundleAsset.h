#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"
#include "engine/core/Mutex.h"

#include <atomic>

namespace Tavrel::Bundle
{
class AssetLoadJob;
class BundleAssetReference;

// A file that is loaded while something uses it: a texture, a model, an animation or a sound. The same file with the
// same settings is the same asset. AssetUse counts the users: the first one starts a job that loads the file, the last
// one unloads it. The events are fired on the main thread.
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
    bool HasError() const { return hasError; } // loaded, but the file was missing or damaged
    int GetUserCount() const { return userCount; }

    void WaitForLoad();                        // main thread
    SmartPtr<RefCountedBase> WaitForContent(); // for jobs: its future content, read here if necessary

    Event<BundleAsset&> loaded;
    Event<BundleAsset&> unloaded;

    // An entity for the bundle tree that names this file and its settings
    virtual SmartPtr<BundleAssetReference> MakeReference() const = 0;

protected:
    // Reads the file on a worker; null if it can't be used. May only touch members that never change.
    virtual SmartPtr<RefCountedBase> Read() const = 0;
    // Receives the result on the main thread, and returns what the asset holds from then on.
    virtual SmartPtr<RefCountedBase> TakeOver(SmartPtr<RefCountedBase> read) const { return read; }
    virtual bool IsLarge() const { return false; } // TakeOver costs a good part of a frame
    virtual void OnUnload() {}

    template <typename T>
    SmartPtr<T> GetContent() const // null until it is loaded; main thread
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
    mutable Mutex mutex; // guards the following
    std::atomic<LoadState> loadState = LoadState::Unloaded;
    std::atomic<int> userCount = 0;
    std::atomic<bool> hasError = false;
    SmartPtr<AssetLoadJob> job; // until `loaded` was fired
    SmartPtr<RefCountedBase> content;
};
}
