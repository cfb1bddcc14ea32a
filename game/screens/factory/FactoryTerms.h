#pragma once

#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
// A building of the factory as it is, and what its next level takes.
struct BuildingTerms
{
    explicit BuildingTerms(const DefFactoryBuilding* building);

    static constexpr int HighestLevel = 9;
    bool IsHighest() const { return !next; }
    bool CanBuy() const { return next && hasLevel && hasMoney; }

    const FactoryBuildingMeta* meta = nullptr;
    int level = -1; // from 0
    const FactoryBuildingMeta::Level* now = nullptr;
    const FactoryBuildingMeta::Level* next = nullptr; // null for the highest
    bool hasLevel = false;                            // of the player
    bool hasMoney = false;
};

AsciiString GetRunningQuestId(); // empty while none runs
int GetXpLevelFor(const DefFactoryBuilding& building); // that brings it, as the player knows it; 0 for none
}
