#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore
{
// Names an entity by where it comes from: a prefab and the path in it, empty for the prefab's root. It finds the entity
// again after it has been reloaded.
class EntityLink
{
public:
    EntityLink() = default;
    EntityLink(const AsciiString& prefab, const AsciiString& path) : prefab(prefab), path(path) {}

    void Set(const AsciiString& newPrefab, const AsciiString& newPath); // the same place keeps the known entity
    void Clear() { *this = {}; }
    bool IsEmpty() const { return prefab.IsEmpty(); }
    const AsciiString& GetPrefab() const { return prefab; }
    const AsciiString& GetPath() const { return path; }

    EntityLink GetChild(const AsciiString& name) const { return {prefab, path.IsEmpty() ? name : path + "." + name}; }

    void SetEntity(GameCoreEntity* found);
    GameCoreEntity* GetCachedEntity() const { return entity.Get(); }
    GameCoreEntity* Resolve() const; // loads the prefab if necessary; null if there is no such entity

    // Set by the code that loads prefabs.
    using Resolver = Delegate<GameCoreEntity*(const AsciiString& prefab, const AsciiString& path)>;
    static void SetResolver(Resolver resolver);

private:
    AsciiString prefab;
    AsciiString path;
    mutable GameCoreEntityWeakPtr<> entity;
};
}
