#pragma once

#include "game/profile/MaskedInt.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/ProfileContext.h"

namespace Tavrel
{
enum class Currency
{
    Coins,
    HC,
    XP
};
template <>
inline constexpr auto NamesOf<Currency> = MakeNames("coins", "hc", "xp");
constexpr size_t CurrencyCount = 3;

struct LifetimeCurrency
{
    void Bind(JsonSerializer& json);

    int expectation = 0; // what a player should have earned by now
    int reality = 0;
};

// Coins, gems and experience. Never below 0; experience stops at the highest level.
class Wallet
{
public:
    Wallet(ProfileContext& profile, const PlayStatistics& statistics) : profile(profile), statistics(statistics) {}
    void ListFields(ProfileFields<Wallet>& fields);

    int Get(Currency currency) const { return amounts[size_t(currency)]; }
    int GetSpent(Currency currency) const { return spent[size_t(currency)]; }
    void Add(Currency currency, int amount, EarnReason reason);
    void Spend(Currency currency, int amount, SpendReason reason); // spends less if there isn't enough
    void Set(Currency currency, int amount) { amounts[size_t(currency)] = amount; }

    // Earned in runs, but only given for watching an ad
    int GetPending(Currency currency) const { return pending[size_t(currency)]; }
    void AddPending(Currency currency, int amount);
    void ClearPending(Currency currency) { pending[size_t(currency)] = 0; }
    int RollPendingReward(Currency currency, bool isScaled) const;

    // Already in the wallet, but not yet in the bar on top: the reward's animation is still running
    float GetUnshown(Currency currency) const { return unshown[size_t(currency)]; }
    void SetUnshown(Currency currency, float amount) { unshown[size_t(currency)] = std::max(amount, 0.0f); }
    void DrainUnshown(Currency currency, float amount) { SetUnshown(currency, GetUnshown(currency) - amount); }

    LifetimeCurrency& GetLifetime(Currency currency) { return lifetime[size_t(currency)]; }
    void UpdateLifetimeExpectations();

    void BeginPrestige();

private:
    template <typename T>
    using PerCurrency = std::array<T, CurrencyCount>;

    template <typename T>
    static void BindPerCurrency(JsonSerializer& json, const char* key, PerCurrency<T>& values);

    Neighbour<ProfileContext> profile;
    Neighbour<const PlayStatistics> statistics;
    PerCurrency<MaskedInt> amounts;
    PerCurrency<MaskedInt> spent;
    PerCurrency<MaskedInt> pending;
    PerCurrency<LifetimeCurrency> lifetime;
    PerCurrency<float> unshown{};
};
}
