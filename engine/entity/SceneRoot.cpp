#include "engine/entity/SceneRoot.h"

#include "engine/core/Format.h"

namespace Tavrel::GameCore
{
namespace
{
const RegisterComponentType<SceneRoot, GameCoreEntity> registration("SceneRoot",
                                                                    {.kinds = {""}, .childKinds = {"GameTask"}});

constexpr const char* KindNames[] = {"Screen", "TasksLive", "TasksEditable", "Layer",
                                     "Prefab", "Entity",    "AssetMetaData", "BundleManager"};
}

SceneRoot::SceneRoot(Kind kind) : kind(kind)
{
    const size_t index = size_t(kind);
    SetName(Format("$ROOT_{0}$", index < std::size(KindNames) ? KindNames[index] : "Unknown"));
}
}
