#pragma once

#include "engine/assets/AssetUse.h"
#include "engine/entity/GameCoreEntity.h"

#include <optional>

namespace Tavrel::Bundle
{
// Stands in the tree of bundles for an asset, and keeps it loaded while it is told to use it. Main thread.
class BundleAssetReference : public GameCore::GameCoreEntity
{
public:
    ~BundleAssetReference() override { SetAsset(nullptr); }

    void UseAsset();
    void StopUsingAsset(); // also when it leaves the tree; nobody else's use ends
    bool IsUsingAsset() const { return use.has_value(); }
    const SmartPtr<BundleAsset>& GetAsset() const { return asset; }        // the one that it used last
    virtual SmartPtr<BundleAsset> AcquireAsset() const { return nullptr; } // the one that its properties name now

    Event<BundleAssetReference&> assetLoaded;
    Event<BundleAssetReference&> assetUnloaded;

    Json::Value ToJson() const override;

    // "ui/button" for "ui\button.png": how an entity is called that stands for a file
    static AsciiString GetDisplayName(const AsciiString& fileName);

protected:
    void RenameFrom(const char* initialName, const AsciiString& newName); // a name that a person chose stays

    void OnRemovedFromTree(GameCoreEntity& formerParent, GameCore::AttachReason reason) override;

private:
    void SetAsset(SmartPtr<BundleAsset> newAsset);
    void OnAssetLoaded(BundleAsset&);
    void OnAssetUnloaded(BundleAsset&) { assetUnloaded(*this); }

    SmartPtr<BundleAsset> asset;
    std::optional<AssetUse> use;
};
}
