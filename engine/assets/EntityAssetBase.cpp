/*
 * Registers EntityAssetBase as an entity of kind "EntityAsset" that takes children of that kind.
 */
#include "engine/assets/EntityAssetBase.h"

namespace Tavrel::GameCore::MetaData
{
namespace
{
const RegisterComponentType<EntityAssetBase, GameCoreEntity>
    registration("EntityAssetBase", {.kinds = {"EntityAsset"}, .childKinds = {"EntityAsset"}});
}
}
