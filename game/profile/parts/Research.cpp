/*
 * Keeps the token balance, the number of draws and a counter per rarity. AddTokens and SpendTokens
 * report the transaction as well as changing the balance. SpendTokens leaves checking the balance
 * to its caller; CanAfford compares it with the price of one draw.
 */
#include "game/profile/parts/Research.h"

#include "game/defs/MetaTables.h"
#include "game/profile/parts/Materials.h"

namespace Tavrel
{
void Research::ListFields(ProfileFields<Research>& fields)
{
    fields.Object("gacha",
                  [](ProfileFields<Research>& gacha)
                  {
                      gacha.Add("gacha_tokens", &Research::tokens, Merge::LargerOfPrestige);
                      gacha.Add("gacha_play_counter", &Research::plays, Merge::LargerOfPrestige);
                      gacha.Add("gacha_rarity_counters", &Research::rarityCounters, Merge::OfLongerPlayed,
                                PlacesByName<PowerupRarity>("id", "value"));
                  });
}

void Research::AddTokens(int amount, EarnReason reason)
{
    profile->ReportEarned("gacha_token", amount, reason);
    AddCounted(tokens, amount);
}

void Research::SpendTokens(bool areFive)
{
    const int cost = areFive ? 5 : GetMetaTables()->research.tokenCost;
    profile->ReportSpent("gacha_token", cost, SpendReason::PlayGacha);
    AddCounted(tokens, -cost);
}

bool Research::CanAfford() const { return tokens >= GetMetaTables()->research.tokenCost; }

int Research::GetTier() const
{
    const std::vector<int>& thresholds = GetMetaTables()->maxDifTypeThresholds;
    int tier = 0;
    // Stops at the first threshold not reached, so the table must ascend. With thresholds 0, 10
    // and 30 and 12 plays, 10 is reached and 30 isn't: tier 1. An empty table gives tier 0.
    while (size_t(tier) + 1 < thresholds.size() && thresholds[size_t(tier) + 1] <= plays)
        ++tier;
    return tier;
}

int Research::GetRarityCounter(PowerupRarity rarity) const
{
    return size_t(rarity) < rarityCounters.size() ? rarityCounters[size_t(rarity)] : 0;
}

void Research::IncrementRarityCounter(PowerupRarity rarity)
{
    if (size_t(rarity) >= rarityCounters.size())
        return;
    int& counter = rarityCounters[size_t(rarity)];
    // A negative counter restarts at 0 instead of counting up. Otherwise it stops at the limit:
    // with a pityLimit of 10, 9 becomes 10 and 10 stays 10.
    counter = counter < 0 ? 0 : std::min(counter + 1, GetMetaTables()->gachaRarities[size_t(rarity)].pityLimit);
}

void Research::ResetRarityCounter(PowerupRarity rarity)
{
    if (size_t(rarity) < rarityCounters.size())
        rarityCounters[size_t(rarity)] = 0;
}
}
