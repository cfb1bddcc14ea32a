#pragma once

#include "game/defs/MetaTables.h"

namespace Tavrel
{
class DefWowSkin;

// What the next level of a ride takes, and what the player has of it.
struct RideUpgrade
{
    explicit RideUpgrade(const DefWowMoment* moment);

    static constexpr int HighestLevel = 9;
    bool IsOwned() const { return level >= 0; }
    bool IsHighest() const { return level >= HighestLevel; }
    bool HasBlueprints() const { return blueprints >= blueprintsNeeded; }

    const WowMomentMeta* meta;
    int level; // from 0
    int blueprints;
    int blueprintsNeeded;
    int price; // in coins
    bool hasCoins;
};

// Looks of a ride come with its levels: the second one with the fourth level, the third one with the eighth.
int GetLevelOfLook(const DefWowSkin& skin); // from 0
bool IsLookOpen(const DefWowSkin& skin);
}
