/*
 * Registers BundleManagerRootNode as a component type whose children are of kind "BundleEntity".
 */
#include "engine/assets/BundleManagerRootNode.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleManagerRootNode, GameCore::SceneRoot>
    registration("BundleManagerRootNode", {.kinds = {""}, .childKinds = {"BundleEntity"}});
}
}
