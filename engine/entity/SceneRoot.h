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
    ~SceneRoot() override;

    Kind GetKind() const { return kind; }
    // Itself for its name, an entity below it for a path like "$ROOT_Layer$.menu". Null for paths into other trees.
    GameCoreEntity* FindByFullPath(const AsciiString& path);
    static const std::vector<SceneRoot*>& GetAll(); // those that exist now; main thread

private:
    Kind kind;
};
}
