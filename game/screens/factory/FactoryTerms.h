#pragma once

#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
// The current level of a factory building, and what the next one costs
struct BuildingTerms
{
    explicit BuildingTerms(const DefFactoryBuilding* building);

    static constexpr int HighestLevel = 9;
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

AsciiString GetRunningQuestId();                       // empty if none is running
int GetXpLevelFor(const DefFactoryBuilding& building); // counts from 1; 0: no level unlocks it
}
