#pragma once

#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
// The player's level, from the experience in the wallet. Without the unshown part, it is what the bar shows.
class Experience
{
public:
    explicit Experience(const Wallet& wallet) : wallet(wallet) {}
    void ListFields(ProfileFields<Experience>&) {} // the wallet saves it

    int Get(bool excludesUnshown = false) const;
    int GetLevel(bool excludesUnshown = false) const;
    int GetForNextLevel(bool excludesUnshown = false) const;    // 0 at the highest
    float GetLevelProgress(bool excludesUnshown = false) const; // percent

    static int GetThreshold(int level); // the experience needed for the level after this one
    static int GetMax();

private:
    Neighbour<const Wallet> wallet;
};
}
