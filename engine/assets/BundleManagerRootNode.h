#pragma once

#include "engine/entity/SceneRoot.h"

namespace Tavrel::Bundle
{
// The top of the tree of bundles, "$ROOT_BundleManager$".
class BundleManagerRootNode final : public GameCore::SceneRoot
{
public:
    BundleManagerRootNode() : SceneRoot(Kind::BundleManager) {}
};
}
