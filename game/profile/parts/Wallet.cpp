/*
 * Keeps the player's amounts per currency, together with what was spent, what waits in bags and
 * what was expected over a lifetime. Each array is indexed by the Currency value, and the same
 * index finds the currency's name and its bag in the tables. Add and Spend report to the profile
 * before they change the amounts.
 */
#include "game/profile/parts/Wallet.h"

#include "game/defs/MetaTables.h"
#include "game/profile/parts/Experience.h"

namespace Tavrel
{
void LifetimeCurrency::Bind(JsonSerializer& json)
{
    json.Field("expectation", expectation);
    json.Field("reality", reality);
}

template <typename T>
void Wallet::BindPerCurrency(JsonSerializer& json, const char* key, PerCurrency<T>& values)
{
    json.Object(key,
                [&values](JsonSerializer& currencies)
                {
                    for (size_t i = 0; i < CurrencyCount; ++i)
                    {
                        // The name is the key in the save, so renaming a currency loses its old
                        // values.
                        const char* name = NamesOf<Currency>.texts[i].data();
                        if constexpr (std::is_same_v<T, MaskedInt>)
                            values[i].Bind(currencies, name);
                        else
                            currencies.Field(name, values[i]);
                    }
                });
}

void Wallet::ListFields(ProfileFields<Wallet>& fields)
{
    fields.Add("currencies", &Wallet::amounts, Merge::Together, BindPerCurrency<MaskedInt>);
    fields.Add("spent_currencies", &Wallet::spent, Merge::Together, BindPerCurrency<MaskedInt>);
    fields.Add("pending_currencies", &Wallet::pending, Merge::OfLongerPlayed, BindPerCurrency<MaskedInt>);
    fields.Add("lifetime_currencies", &Wallet::lifetime, Merge::OfLongerPlayed, BindPerCurrency<LifetimeCurrency>);
    fields.MergeTogether(
        [](Wallet& own, const Wallet& other, const MergeTerms& terms)
        {
            // Each currency is decided alone, but its amount and spent sum come from the same
            // save. With 50 here and 80 there, both numbers of the other are taken; a higher
            // terms.prestige takes them even if they are smaller.
            for (size_t i = 0; i < CurrencyCount; ++i)
                if (terms.prestige > 0 || (terms.prestige == 0 && own.amounts[i] < other.amounts[i]))
                {
                    own.amounts[i] = other.amounts[i];
                    own.spent[i] = other.spent[i];
                }
        });
}

void Wallet::Add(Currency currency, int amount, EarnReason reason)
{
    profile->ReportEarned(NameOf(currency), amount, reason);
    amounts[size_t(currency)].Add(amount);
    // XP is cut back after adding, so the report still has the full amount.
    if (currency == Currency::XP && Get(Currency::XP) > Experience::GetMax())
    {
        Set(Currency::XP, Experience::GetMax());
        profile->RequestSave();
    }
}

void Wallet::Spend(Currency currency, int amount, SpendReason reason)
{
    profile->ReportSpent(NameOf(currency), amount, reason);
    // The balance isn't checked in this method; callers must know that it is enough.
    amounts[size_t(currency)].Add(-amount);
    spent[size_t(currency)].Add(amount);
}

void Wallet::AddPending(Currency currency, int amount)
{
    const PendingBagMeta& bag = GetMetaTables()->pendingBags[size_t(currency)];
    MaskedInt& waiting = pending[size_t(currency)];
    waiting.Add(amount);
    // What doesn't fit is lost: with a capacity of 100 and 3 bags, 280 plus 50 becomes 300.
    waiting = std::min(int(waiting), bag.capacity * bag.maxBags);
}

int Wallet::RollPendingReward(Currency currency, bool isScaled) const
{
    return GetMetaTables()->pendingBags[size_t(currency)].GetAdReward(GetPending(currency), isScaled);
}

void Wallet::UpdateLifetimeExpectations()
{
    for (size_t i = 0; i < CurrencyCount; ++i)
    {
        const PendingBagMeta& bag = GetMetaTables()->pendingBags[i];
        // Computed anew from all races, so repeated calls don't add up. The 64 bits hold products
        // such as 3,000,000 times 1,000, which are then limited to what an int can store.
        const int64_t expected = int64_t(statistics->playedRaces) * (bag.expectedCollected + bag.baseAd);
        lifetime[i].expectation = int(std::clamp<int64_t>(expected, 0, INT32_MAX));
    }
}

void Wallet::BeginPrestige()
{
    // The list goes by position: the third currency starts at the first threshold, but not below
    // 0, and the others at 0. Spent, pending and lifetime values carry over.
    amounts = {0, 0, std::max(Experience::GetThreshold(0), 0)};
    unshown = {};
}
}
