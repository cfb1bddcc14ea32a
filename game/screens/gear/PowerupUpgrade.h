#pragma once

#include "game/defs/MetaRows.h"

namespace Tavrel
{
class DefPowerup;

// The next level of a power-up: what it takes, and what the player has of it.
struct PowerupUpgrade
{
    explicit PowerupUpgrade(const DefPowerup* powerup);

    bool IsOwned() const { return level >= 0; }
    bool IsHighest() const;
    bool HasCards() const { return cards >= cardsNeeded; }

    const PowerupMeta* meta; // null when there is no such power-up
    int level;               // from 0; -1 when it isn't owned
    int cards;
    int cardsNeeded = 0;
    int price = 0; // in coins
    bool hasCoins = false;
};

// As cards and bars show them
AsciiString GetRarityTrigger(const PowerupMeta* powerup);
int GetPercent(int amount, int needed); // 100 at most
}
