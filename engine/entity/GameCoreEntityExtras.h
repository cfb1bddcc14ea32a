#pragma once

#include "engine/entity/EntityLink.h"

namespace Tavrel::GameCore
{
struct EntityEvent
{
    explicit EntityEvent(DefaultId name) : name(name) {}

    DefaultId name;
    AsciiString text;
};

struct GameCoreEntity::Extras
{
    std::vector<EntityEvent> events;
    std::vector<UIPropertyMapEntryGeneric*> animatedProperties;
    AsciiString prefab; // the prefab that this entity is an instance of
    EntityLink source;
    EntityLink identity;
    GameCoreEntityWeakPtr<> home;
    Delegate<void(GameCoreEntity&)> onDestroyed;
};
}
