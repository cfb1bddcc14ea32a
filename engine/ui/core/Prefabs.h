#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

#include <map>

namespace Tavrel
{
class Component;
class ComponentInstantiationDefinition;
namespace GameCore
{
class GameCoreEntity;
}

// Trees of components that are described once, in a file "ui/prefabs/NAME.prefab", and used in many places. What a
// place changes of its copy stays when the prefab changes.
class Prefabs
{
public:
    static constexpr const char* PropertyName = "prefab"; // of descriptions: the prefab that they are a copy of

    explicit Prefabs(const AsciiString& interfaceRoot);
    Prefabs(const Prefabs&) = delete;
    Prefabs& operator=(const Prefabs&) = delete;
    ~Prefabs();

    SmartPtr<Component> Instantiate(const ComponentInstantiationDefinition& description); // none: it has no prefab
    void OnFileChanged(const AsciiString& path, Component& root); // the copies below the root follow

private:
    GameCore::GameCoreEntity* Find(const AsciiString& prefab, const AsciiString& path);
    static SmartPtr<GameCore::GameCoreEntity> Load(const AsciiString& file);

    const AsciiString folder;
    std::map<AsciiString, SmartPtr<GameCore::GameCoreEntity>> loaded; // by file; none while it loads, or when it can't
};
}
