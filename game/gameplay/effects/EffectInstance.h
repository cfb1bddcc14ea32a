#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefEffect.h"

namespace Tavrel
{
class GameplayWorld;

// An effect that plays at its place.
class EffectInstance
{
public:
    EffectInstance(GameplayWorld& world, const DefEffect& definition, int id)
        : world(world), definition(&definition), id(id)
    {
    }

    int GetId() const { return id; }

private:
    GameplayWorld& world;
    DefRef<DefEffect> definition;
    const int id;
};
}
