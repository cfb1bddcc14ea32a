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

// Component trees that are defined once, in "ui/prefabs/NAME.prefab", and used in many places. Changes made to a copy
// are kept when the prefab changes.
class Prefabs
{
public:
    static constexpr const char* PropertyName = "prefab"; // the property that names the prefab of a copy

    explicit Prefabs(const AsciiString& interfaceRoot);
    Prefabs(const Prefabs&) = delete;
    Prefabs& operator=(const Prefabs&) = delete;
    ~Prefabs();

    SmartPtr<Component> Instantiate(const ComponentInstantiationDefinition& description); // null if it names no prefab
    void OnFileChanged(const AsciiString& path, Component& root); // updates all copies below the root

private:
    GameCore::GameCoreEntity* Find(const AsciiString& prefab, const AsciiString& path);
    static SmartPtr<GameCore::GameCoreEntity> Load(const AsciiString& file);

    const AsciiString folder;
    std::map<AsciiString, SmartPtr<GameCore::GameCoreEntity>> loaded; // by file; null while loading or after a failure
};
}
