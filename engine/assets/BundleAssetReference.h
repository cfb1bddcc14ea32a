#pragma once

#include "engine/assets/AssetUse.h"
#include "engine/entity/GameCoreEntity.h"

#include <optional>

namespace Tavrel::Bundle
{
// Represents an asset in the bundle tree. Keeps it loaded between UseAsset and StopUsingAsset. Main thread.
class BundleAssetReference : public GameCore::GameCoreEntity
{
public:
    ~BundleAssetReference() override { SetAsset(nullptr); }

    void UseAsset();
    void StopUsingAsset(); // called automatically when it leaves the tree
    bool IsUsingAsset() const { return use.has_value(); }
    const SmartPtr<BundleAsset>& GetAsset() const { return asset; }        // the last one used
    virtual SmartPtr<BundleAsset> AcquireAsset() const { return nullptr; } // the one that its properties name now

    Event<BundleAssetReference&> assetLoaded;
    Event<BundleAssetReference&> assetUnloaded;

    Json::Value ToJson() const override;

    // The name of an entity that represents a file: "ui/button" for "ui\button.png"
    static AsciiString GetDisplayName(const AsciiString& fileName);

protected:
    void RenameFrom(const char* initialName, const AsciiString& newName); // keeps a name that was changed by hand

    void OnRemovedFromTree(GameCoreEntity& formerParent, GameCore::AttachReason reason) override;

private:
    void SetAsset(SmartPtr<BundleAsset> newAsset);
    void OnAssetLoaded(BundleAsset&);
    void OnAssetUnloaded(BundleAsset&) { assetUnloaded(*this); }

    SmartPtr<BundleAsset> asset;
    std::optional<AssetUse> use;
};
}
