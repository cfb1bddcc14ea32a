#pragma once

#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
class DefWowSkin;

// What the next level of a ride costs, and how much of that the player has
struct RideUpgrade
{
    explicit RideUpgrade(const DefWowMoment* moment);

    bool IsOwned() const { return level >= 0; }
    bool IsHighest() const { return level >= MaxUpgradeLevel; }
    bool HasBlueprints() const { return blueprints >= blueprintsNeeded; }
    float GetPercent() const; // of the blueprints for the next level; 100 at the highest

    const WowMomentMeta* meta;
    int level; // from 0
    int blueprints;
    int blueprintsNeeded;
    int price; // in coins
    bool hasCoins;
};

struct RideUpgradeRequest // for the popup
{
    const DefWowMoment* ride = nullptr;
};

// Levels unlock a ride's looks: the fourth level the second look, the eighth level the third.
int GetLevelOfLook(const DefWowSkin& skin); // from 0
bool IsLookOpen(const DefWowSkin& skin);
}
