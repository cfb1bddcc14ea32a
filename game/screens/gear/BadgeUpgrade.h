#pragma once

#include "game/defs/MetaRows.h"

#include <vector>

namespace Tavrel
{
class DefBadge;

// The next level of a badge: what it takes, and whether the player has that.
struct BadgeUpgrade
{
    explicit BadgeUpgrade(const DefBadge* badge);

    bool IsHighest() const;
    bool IsAffordable() const { return hasCoins && hasMaterials; }

    int level;     // from 0; -1 when it isn't owned
    int price = 0; // in coins
    std::vector<MaterialCost> materials;
    bool hasCoins = false;
    bool hasMaterials = false;
};
}
