#pragma once

#include "game/defs/MetaRows.h"

#include <vector>

namespace Tavrel
{
// Research: the player spends test tubes, and gets cards of power-ups and coins. They are his at once, and wait in the
// reward queue to be shown.
class ResearchRoll
{
public:
    static int GetPrice(bool isBulk); // of one research, or of five together

    // Pays and draws. When a script has already put the result into the queue, that is what the player pays for. False
    // when he has too few tubes.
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

    std::vector<Pick> picks; // each power-up once
    int coins = 0;
};
}
