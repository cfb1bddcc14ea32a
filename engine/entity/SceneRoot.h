#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore
{
// The root of a tree. Everything below it is in the scene.
class SceneRoot : public GameCoreEntity
{
public:
    enum class Kind
    {
        Unknown = -1,
        Screen,
        TasksLive,
        TasksEditable,
        Layer,
        Prefab,
        Entity,
        AssetMetaData,
        BundleManager
    };

    explicit SceneRoot(Kind kind = Kind::Unknown); // gets its name from the kind: "$ROOT_Screen$"

    Kind GetKind() const { return kind; }

private:
    Kind kind;
};
}
