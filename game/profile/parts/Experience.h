#pragma once

#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
// The levels that the experience in the wallet gives. Without what is unshown it is what the bar shows.
class Experience
{
public:
    explicit Experience(const Wallet& wallet) : wallet(wallet) {}

    int Get(bool excludesUnshown = false) const;
    int GetLevel(bool excludesUnshown = false) const;
    int GetForNextLevel(bool excludesUnshown = false) const;    // 0 at the highest
    float GetLevelProgress(bool excludesUnshown = false) const; // percent

    static int GetThreshold(int level); // the experience at which the level after this one begins
    static int GetMost();

private:
    const Wallet& wallet;
};
}
