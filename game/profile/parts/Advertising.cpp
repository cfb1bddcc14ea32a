/*
 * Steps through the sets of advertisements and counts towards the next interstitial of each
 * placement. Limits come from the meta tables at each call, so only the counters are stored.
 */
#include "game/profile/parts/Advertising.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void Advertising::ListFields(ProfileFields<Advertising>& fields)
{
    fields.Add("current_ad_set", &Advertising::set, Merge::Local);
    fields.Add("interstitial_counters", &Advertising::interstitialCounters, Merge::Local,
               PlacesByName<InterstitialPlacement>("ad_reason", "counter"));
}

void Advertising::NextSet()
{
    // Three sets give 0, 1, 2, 0. An index beyond a shortened table also returns to 0.
    set = size_t(set) + 1 < GetMetaTables()->adSequence.size() ? set + 1 : 0;
    profile->RequestSave();
}

bool Advertising::IsInterstitialDue(InterstitialPlacement placement) const
{
    const int limit = GetMetaTables()->GetInterstitialValue(placement);
    // A limit of 0 turns the placement off.
    return statistics->totalPurchases == 0 && limit > 0 && interstitialCounters[size_t(placement)] >= limit;
}

void Advertising::ResetInterstitialCounter(InterstitialPlacement placement)
{
    interstitialCounters[size_t(placement)] = 0;
    profile->RequestSave();
}

void Advertising::ResetAllInterstitialCounters()
{
    interstitialCounters = {};
    profile->RequestSave();
}

void Advertising::IncrementInterstitialCounters()
{
    for (size_t i = 0; i < interstitialCounters.size(); ++i)
    {
        int& counter = interstitialCounters[i];
        // Stops at the limit, and comes down to it if the limit has been lowered.
        counter = std::min(counter + 1, GetMetaTables()->GetInterstitialValue(InterstitialPlacement(i)));
    }
    profile->RequestSave();
}
}
