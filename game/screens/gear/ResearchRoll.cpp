/*
 * Draws the rewards of one research or a bulk of five and puts them in the reward queue as a
 * single bundle. Each draw picks a rarity, then a power-up of it, and adds up cards and coins in
 * the roll; GiveRewards hands over the sums at the end. Counters in the profile remember how long
 * each rarity has been missing and carry over from one roll to the next.
 */
#include "game/screens/gear/ResearchRoll.h"

#include "engine/core/Random.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr int BulkResearches = 5;
constexpr PowerupRarity Rarities[] = {PowerupRarity::Uncommon, PowerupRarity::Rare, PowerupRarity::Epic,
                                      PowerupRarity::Legendary};

bool HasCardsToWin(PowerupRarity rarity) { return !GetProfile()->powerups.IsTierComplete(rarity); }

// The longer a rarity hasn't come up, the surer it gets.
void CountRarities(PowerupRarity drawn)
{
    // Drawing a rarity outside this list resets nothing, so all the counters grow.
    for (const PowerupRarity rarity : Rarities)
        if (rarity == drawn)
            GetProfile()->research.ResetRarityCounter(rarity);
        else
            GetProfile()->research.IncrementRarityCounter(rarity);
}
}

int ResearchRoll::GetPrice(bool isBulk) { return isBulk ? BulkResearches : GetMetaTables()->research.tokenCost; }

bool ResearchRoll::Research(bool isBulk)
{
    PlayerProfile& profile = *GetProfile();
    if (profile.research.GetTokens() < GetPrice(isBulk))
        return false;
    if (RewardQueue::GetInstance()->CountBundles(RewardSource::Research) == 0)
    {
        ResearchRoll roll;
        for (int research = 0; research < (isBulk ? BulkResearches : 1); ++research)
        {
            for (int draw = 0; draw < GetMetaTables()->research.draws; ++draw)
                roll.Draw();
            // Counted after the draws of each research, so in a bulk the third one picks its
            // power-ups with two more plays on record than the first.
            profile.research.IncrementPlays();
        }
        roll.GiveRewards(isBulk);
    }
    profile.research.SpendTokens(isBulk);
    profile.RequestSave();
    return true;
}

void ResearchRoll::Draw()
{
    const MetaTables& tables = *GetMetaTables();
    const PowerupRarity wanted = ChooseRarity();
    PowerupRarity rarity = wanted;
    // A rarity with nothing left to win falls to the next lower one, down to None. The counters
    // get the result, not the wish: if a complete epic tier falls to rare, rare is reset and epic
    // keeps growing.
    while (rarity != PowerupRarity::None && !HasCardsToWin(rarity))
        rarity = MetaTables::LowerRarity(rarity);
    CountRarities(rarity);

    // If no power-up can be had, coins make up for the cards at the value of the rarity first
    // chosen: 3 cards at 20 coins each give 60. The random coins below are added in either case.
    if (const PowerupMeta* powerup = PickPowerup(rarity))
        AddPick({powerup, tables.DrawCardCount(rarity)});
    else if (wanted != PowerupRarity::None)
        coins += tables.DrawCardCount(wanted) * tables.gachaRarities[size_t(wanted)].coinsPerCard;
    coins += Random::GetGlobal().NextBetween(tables.research.minCoins, tables.research.maxCoins);
}

PowerupRarity ResearchRoll::ChooseRarity() const
{
    // If several rarities are due, the first in the list wins. The others keep their counters and
    // come up in a later draw. Complete tiers are passed over, so a guarantee isn't wasted on
    // them.
    for (const PowerupRarity rarity : Rarities)
        if (GetProfile()->research.GetRarityCounter(rarity) >=
                GetMetaTables()->gachaRarities[size_t(rarity)].pityLimit &&
            HasCardsToWin(rarity))
            return rarity;
    return GetMetaTables()->PickRarity();
}

const PowerupMeta* ResearchRoll::PickPowerup(PowerupRarity rarity) const
{
    MetaTables::PowerupOwner owner;
    owner.getLevel = [](const DefPowerup& powerup) { return GetProfile()->powerups.GetLevel(&powerup); };
    owner.researches = GetProfile()->research.GetPlays();
    // Picks of this roll aren't in the profile yet, so they are passed along for the choice to
    // take into account.
    for (const Pick& pick : picks)
        owner.pending.push_back(pick.powerup->powerup.Get());
    return GetMetaTables()->PickPowerup(owner, rarity);
}

void ResearchRoll::AddPick(const Pick& pick)
{
    // One entry per power-up: drawing 2 cards and later 3 of the same gives a single reward of 5.
    const auto same =
        std::find_if(picks.begin(), picks.end(), [&pick](const Pick& other) { return other.powerup == pick.powerup; });
    if (same != picks.end())
        same->cards += pick.cards;
    else
        picks.push_back(pick);
}

void ResearchRoll::GiveRewards(bool isBulk) const
{
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(RewardSource::Research);
    bundle.isBulk = isBulk;
    queue.AddReward(bundle, {RewardType::Gold, {}, coins});
    for (const Pick& pick : picks)
        queue.AddReward(bundle, {RewardType::Powerup, pick.powerup->powerup->GetId(), pick.cards});
}
}
