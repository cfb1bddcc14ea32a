/*
 * Treats all asset references below a bundle as one unit. Loading and unloading walk the subtree
 * and start or end each reference's use; the status is computed from the references on demand, so
 * it needs no events. Need additionally marks the bundle as one that may expire, and its frame
 * counter tells the manager when.
 */
#include "engine/assets/BundleEntity.h"

#include "engine/assets/BundleAssetReference.h"
#include "engine/assets/BundleFolder.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleEntity, GameCore::GameCoreEntity>
    registration("BundleEntity", {.kinds = {"BundleEntity"}, .childKinds = {"BundleAsset"}});
}

std::vector<BundleAssetReference*> BundleEntity::GetReferences() const
{
    std::vector<BundleAssetReference*> references;
    // Folders are references by type but have no asset. Counted here, they would keep the bundle
    // from ever being Ready.
    for (GameCoreEntity* entity = GetFirstChild(); entity; entity = entity->NextInSubtree(this))
        if (auto* reference = GameCore::Cast<BundleAssetReference>(entity);
            reference && !entity->IsKindOf<BundleFolder>())
            references.push_back(reference);
    return references;
}

void BundleEntity::LoadContent()
{
    isContentLoaded = true;
    for (BundleAssetReference* reference : GetReferences())
        reference->UseAsset();
}

void BundleEntity::UnloadContent()
{
    isContentLoaded = false;
    // Stops the frame counter, so an expired bundle isn't unloaded again in every following frame.
    isNeededAtTimes = false;
    for (BundleAssetReference* reference : GetReferences())
        reference->StopUsingAsset();
}

BundleEntity::Status BundleEntity::GetStatus() const
{
    // Stays true for a bundle without references, which is therefore Ready at once.
    bool isReady = true;
    bool isLoading = false;
    bool isLoadedByOthers = false;
    for (const BundleAssetReference* reference : GetReferences())
    {
        const SmartPtr<BundleAsset>& asset = reference->GetAsset();
        // A file that couldn't be read counts as loaded too, so it doesn't hold up the bundle.
        const bool isLoaded = asset && asset->IsLoaded();
        isReady &= isLoaded && reference->IsUsingAsset();
        isLoading |= !isLoaded && reference->IsUsingAsset();
        isLoadedByOthers |= isLoaded && !reference->IsUsingAsset();
    }
    // The order decides mixed cases: with one asset still loading for this bundle and another
    // loaded only by others, the result is Loading, not Unused.
    return isReady ? Status::Ready : isLoading ? Status::Loading : isLoadedByOthers ? Status::Unused : Status::Unloaded;
}

void BundleEntity::Need()
{
    if (!isContentLoaded)
        LoadContent();
    // Set here and not in LoadContent, so bundles that were loaded by command or at start-up don't
    // expire.
    isNeededAtTimes = true;
    framesWithoutNeed = 0;
}

Json::Value BundleEntity::ToJson() const
{
    // Indexed by Status, in the order of its enumerators.
    constexpr const char* StatusNames[] = {"Unloaded", "Loading", "Unused", "Ready"};
    Json::Value json = GameCoreEntity::ToJson();
    json["status"] = StatusNames[int(GetStatus())];
    return json;
}

void BundleEntity::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    GameCoreEntity::OnPropertyChanged(property);
    // Testing the value as well keeps the reset to false from running the command again.
    if (&property == &loadContent && loadContent)
    {
        LoadContent();
        loadContent = false;
    }
    else if (&property == &unloadContent && unloadContent)
    {
        UnloadContent();
        unloadContent = false;
    }
}
}
