/*
 * Registers the reference type and turns its three names into the shared BundleFigure, so equal
 * references lead to the same asset.
 */
#include "game/gameplay/skeleton/BundleFigureReference.h"

#include "game/gameplay/skeleton/BundleFigure.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<BundleFigureReference, Bundle::BundleAssetReference>
    registration("BundleFigureReference", {.kinds = {"BundleAsset"}, .childKinds = {""}});
}

SmartPtr<Bundle::BundleAsset> BundleFigureReference::AcquireAsset() const
{
    return BundleFigure::Get({atlasName, skeletonName, skin});
}
}
