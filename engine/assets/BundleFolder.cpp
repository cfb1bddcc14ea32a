/*
 * Registers the folder as a BundleAsset that accepts BundleAsset children, so folders can be
 * nested.
 */
#include "engine/assets/BundleFolder.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleFolder, BundleAssetReference>
    registration("BundleFolder", {.kinds = {"BundleAsset"}, .childKinds = {"BundleAsset"}});
}
}
