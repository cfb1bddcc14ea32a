#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore
{
// Refers to an entity by its prefab and its path in there; an empty path means the prefab's root. The link stays valid
// when the prefab is reloaded.
class EntityLink
{
public:
    EntityLink() = default;
    EntityLink(const AsciiString& prefab, const AsciiString& path) : prefab(prefab), path(path) {}

    void Set(const AsciiString& newPrefab, const AsciiString& newPath); // no effect for the same place
    void Clear() { *this = {}; }
    bool IsEmpty() const { return prefab.IsEmpty(); }
    const AsciiString& GetPath() const { return path; }

    EntityLink GetChild(const AsciiString& name) const { return {prefab, path.IsEmpty() ? name : path + "." + name}; }

    void SetEntity(GameCoreEntity* found);
    GameCoreEntity* GetCachedEntity() const { return entity.Get(); }
    GameCoreEntity* Resolve() const; // loads the prefab if necessary; null if there is no such entity

    // Set by the prefab loader.
    using Resolver = Delegate<GameCoreEntity*(const AsciiString& prefab, const AsciiString& path)>;
    static void SetResolver(Resolver resolver);

private:
    AsciiString prefab;
    AsciiString path;
    mutable GameCoreEntityWeakPtr<> entity;
};
}
