#pragma once

#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
// The current level of a factory building, and what the next one costs
struct BuildingUpgrade
{
    explicit BuildingUpgrade(const DefFactoryBuilding* building);

    bool IsHighest() const { return !next; }
    bool CanBuy() const { return next && hasLevel && hasMoney; }

    const FactoryBuildingMeta* meta = nullptr;
    int level = -1; // from 0
    const FactoryBuildingMeta::Level* now = nullptr;
    const FactoryBuildingMeta::Level* next = nullptr; // null at the highest level
    bool hasLevel = false;                            // the player has reached the level that this needs
    bool hasMoney = false;
};

struct FactoryUpgradeRequest // for the popup
{
    const DefFactoryBuilding* building = nullptr;
};

}
