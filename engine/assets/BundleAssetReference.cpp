/*
 * Links an entity in the bundle tree to the asset that its properties name. UseAsset looks the
 * asset up, listens to its events and holds an AssetUse, which is what keeps it loaded. Giving up
 * the use leaves the asset and the listeners in place, so the entity can still report on an asset
 * that others load.
 */
#include "engine/assets/BundleAssetReference.h"

#include "engine/core/Log.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleAssetReference, GameCore::GameCoreEntity>
    registration("BundleAssetReference", {.kinds = {""}, .childKinds = {""}});

// Indexed by LoadState, so the order must match that enum.
constexpr const char* LoadStateNames[] = {"Unloaded", "Loading", "Loaded", "Unloading"};
}

void BundleAssetReference::UseAsset()
{
    // Looked up anew, since the properties may have changed. If the asset is the same, the
    // existing use stays and nothing is reloaded; if it differs, SetAsset has ended the old use.
    // The listeners are added before the use starts the loading.
    SetAsset(AcquireAsset());
    if (asset && !use)
        use.emplace(asset);
}

void BundleAssetReference::StopUsingAsset() { use.reset(); }

void BundleAssetReference::SetAsset(SmartPtr<BundleAsset> newAsset)
{
    if (asset == newAsset)
        return;
    StopUsingAsset();
    if (asset)
    {
        asset->loaded.Remove({this, &BundleAssetReference::OnAssetLoaded});
        asset->unloaded.Remove({this, &BundleAssetReference::OnAssetUnloaded});
    }
    asset = std::move(newAsset);
    if (asset)
    {
        asset->loaded.Add({this, &BundleAssetReference::OnAssetLoaded});
        asset->unloaded.Add({this, &BundleAssetReference::OnAssetUnloaded});
    }
}

void BundleAssetReference::OnAssetLoaded(BundleAsset& loadedAsset)
{
    if (loadedAsset.HasError())
        LogOnce("{0}: the file \"{1}\" can't be loaded", GetFullPath(), loadedAsset.GetFileName());
    assetLoaded(*this);
}

void BundleAssetReference::OnRemovedFromTree(GameCoreEntity& formerParent, GameCore::AttachReason reason)
{
    GameCoreEntity::OnRemovedFromTree(formerParent, reason);
    // An entity outside the tree must not keep its file in memory, even if something still refers
    // to the entity.
    StopUsingAsset();
}

void BundleAssetReference::RenameFrom(const char* initialName, const AsciiString& newName)
{
    if (GetName() == initialName)
        SetName(newName);
}

AsciiString BundleAssetReference::GetDisplayName(const AsciiString& fileName)
{
    // In "models\walk.anim" the last dot is at 11, so the first 11 characters remain and become
    // "models/walk". Without a dot the whole name is kept.
    const int dot = fileName.LastIndexOf('.');
    return fileName.Substring(0, dot < 0 ? SIZE_MAX : size_t(dot)).ReplaceChar('\\', '/');
}

Json::Value BundleAssetReference::ToJson() const
{
    Json::Value json = GameCoreEntity::ToJson();
    json["m_isUsingAsset"] = IsUsingAsset();
    // A reference into json: what is assigned to it below replaces "NULL" in place.
    Json::Value& description = json["m_asset"] = "NULL";
    if (!asset)
        return json;
    description = Json::Value(Json::objectValue);
    if (asset->HasError())
        description["errorInLoading"] = "TRUE";
    description["loadState"] = LoadStateNames[int(asset->GetLoadState())];
    description["userCount"] = asset->GetUserCount();
    description["fileName"] = asset->GetFileName().CString();
    return json;
}
}
