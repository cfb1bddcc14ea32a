#pragma once

#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaRows.h"

#include <array>
#include <span>

namespace Tavrel
{
// What the next level of a power-up, a ride, a badge or a jetpack's stat costs, and how much of that the player has
struct Upgrade
{
    bool IsOwned() const { return level >= 0; }
    bool IsHighest() const { return level >= highest; }
    bool IsPossible() const { return IsOwned() && !IsHighest(); }
    bool HasParts() const { return parts >= partsNeeded; }
    bool IsAffordable() const { return IsPossible() && HasParts() && hasCoins; }

    int level = -1; // from 0; -1 if the player doesn't own it
    int highest = MaxUpgradeLevel;
    int parts = 0; // cards of a power-up, blueprints for a ride, or kinds of material for a badge
    int partsNeeded = 0;
    int price = 0; // in coins
    bool hasCoins = false;
};

struct BadgeUpgrade : Upgrade
{
    std::span<const MaterialCost> GetMaterials() const { return {materials.data(), size_t(partsNeeded)}; }

    std::array<MaterialCost, 3> materials;
};
}
