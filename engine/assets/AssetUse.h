/*
 * Ties one count of an asset's users to the lifetime of an object: construction adds the user,
 * destruction removes it, and a move hands it on without counting again.
 */
#pragma once

#include "engine/assets/BundleAsset.h"

namespace Tavrel::Bundle
{
// Keeps an asset loaded while this object exists.
class AssetUse
{
public:
    explicit AssetUse(SmartPtr<BundleAsset> used) : asset(std::move(used)) { asset->AddUser(); }
    AssetUse(AssetUse&&) noexcept = default;
    AssetUse& operator=(AssetUse other) noexcept
    {
        // The previous asset ends up in the parameter, whose destructor then removes its user.
        std::swap(asset, other.asset);
        return *this;
    }
    ~AssetUse()
    {
        // Null after a move; the user is then removed by the object that took over.
        if (asset)
            asset->RemoveUser();
    }

    BundleAsset& GetAsset() const { return *asset; }

private:
    SmartPtr<BundleAsset> asset;
};
}
