#pragma once

#include "game/defs/MetaRows.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// Drawing power-ups for tokens: the tokens, and the counters that change the odds.
class Research
{
public:
    explicit Research(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<Research>& fields);

    int GetTokens() const { return tokens; }
    void AddTokens(int amount, EarnReason reason);
    void SpendTokens(bool areFive = false); // false: the price of one draw
    bool CanAfford() const;

    int GetPlays() const { return plays; }
    void IncrementPlays() { ++plays; }
    int GetTier() const;
    int GetRarityCounter(PowerupRarity rarity) const; // draws since the last one of this rarity
    void IncrementRarityCounter(PowerupRarity rarity);
    void ResetRarityCounter(PowerupRarity rarity);

    void BeginPrestige() { tokens = plays = 0; }

private:
    Neighbour<ProfileContext> profile;
    int tokens = 0;
    int plays = 0;
    std::array<int, 4> rarityCounters{}; // by PowerupRarity
};
}
