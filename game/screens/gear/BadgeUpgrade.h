#pragma once

#include "game/defs/MetaRows.h"

#include <vector>

namespace Tavrel
{
class DefBadge;

// What the next level of a badge costs, and whether the player can pay that
struct BadgeUpgrade
{
    explicit BadgeUpgrade(const DefBadge* badge);

    bool IsHighest() const;
    bool IsAffordable() const { return hasCoins && hasMaterials; }

    int level;     // from 0; -1 if the player doesn't own it
    int price = 0; // in coins
    std::vector<MaterialCost> materials;
    bool hasCoins = false;
    bool hasMaterials = false;
};

struct BadgeUpgradeRequest // for the popup
{
    const DefBadge* badge = nullptr;
};
}
