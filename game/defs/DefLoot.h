#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
// Things that may drop, and what drops instead once the player has had enough of them.
class DefLootVariation : public DefRecord
{
public:
    enum class Type
    {
        Coin,
        HC,
        XP,
        Health,
        Other
    };

    void Bind(JsonSerializer& json) override;

    int weight = 1;
    Type type = Type::Coin;
    std::vector<DefRef<DefEntity>> entities;
    std::vector<DefRef<DefEntity>> entitiesMaxReached;
};

class DefLoot : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    DefList<DefLootVariation> variations;
};
}
