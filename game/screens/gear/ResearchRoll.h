#pragma once

#include "game/defs/MetaRows.h"

#include <vector>

namespace Tavrel
{
// Research turns test tubes into power-up cards and coins. The player owns them at once; the reward queue then shows
// them.
class ResearchRoll
{
public:
    static int GetPrice(bool isBulk); // price of one box, or of five

    // Pays and draws. If a script has already queued a result, the player pays for that one. False if he has too few
    // tubes.
    static bool Research(bool isBulk);

private:
    struct Pick
    {
        const PowerupMeta* powerup;
        int cards;
    };

    void Draw();
    PowerupRarity ChooseRarity() const;
    const PowerupMeta* PickPowerup(PowerupRarity rarity) const;
    void AddPick(const Pick& pick);
    void GiveRewards(bool isBulk) const;

    std::vector<Pick> picks; // at most one entry per power-up
    int coins = 0;
};
}
