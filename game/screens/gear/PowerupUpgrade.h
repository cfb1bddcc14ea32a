#pragma once

#include "game/defs/MetaRows.h"

namespace Tavrel
{
class DefPowerup;

// What the next level of a power-up costs, and how much of that the player has
struct PowerupUpgrade
{
    explicit PowerupUpgrade(const DefPowerup* powerup);

    bool IsOwned() const { return level >= 0; }
    bool IsHighest() const;
    bool HasCards() const { return cards >= cardsNeeded; }
    float GetPercent() const; // of the cards for the next level; 100 at the highest

    const PowerupMeta* meta; // null if the tables don't have it
    int level;               // from 0; -1 if the player doesn't own it
    int cards;
    int cardsNeeded = 0;
    int price = 0; // in coins
    bool hasCoins = false;
};

struct PowerupUpgradeRequest // for the popup
{
    const DefPowerup* powerup = nullptr;
};

// For cards and bars
AsciiString GetRarityTrigger(const PowerupMeta* powerup);
float GetPercent(float amount, int needed); // whole ones, 100 at most
}
