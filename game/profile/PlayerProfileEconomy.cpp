/*
 * Does the accounting for what the player earns and spends: currencies, gacha tokens, badge
 * materials, blueprints, stickies, energy and jetpacks. Earning and spending that is tracked is
 * first reported through onTransaction and then booked in the shared record `own`. The spending
 * methods do not refuse when the balance is too low, so callers ask the matching check first.
 * Limits and prices come from the meta tables. Energy grows only when RefillEnergy turns the time
 * since energyTime into units.
 */
#include "game/defs/DefJetpack.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

#include <cmath>

namespace Tavrel
{
namespace
{
// Indexed by material number, so it needs a name for each entry of own.materials; the index is
// checked only against that.
constexpr std::string_view MaterialNames[] = {"A", "B", "C", "D", "E", "F"};

// Adds in 64 bits so that the sum cannot overflow before it is clamped: 2147483647 plus 10 stays
// 2147483647. Below, 3 minus 5 gives 0, so overspending leaves no debt.
void AddCounted(int& count, int amount) { count = int(std::clamp<int64_t>(int64_t(count) + amount, 0, INT32_MAX)); }

const JetpackMeta* GetNextJetpack(int purchased)
{
    // The number purchased is also the index of the next one: after 3 purchases it is index 3, the
    // fourth. Null means that all are bought or that the next has no row.
    const auto& jetpacks = GetDefs<DefJetpack>();
    return size_t(purchased) < jetpacks.GetCount() ? GetMetaTables()->FindJetpack(&jetpacks[size_t(purchased)])
                                                   : nullptr;
}

const JetpackMeta::Level* GetJetpackLevel(const DefJetpack* jetpack, int level)
{
    const JetpackMeta* row = GetMetaTables()->FindJetpack(jetpack);
    return row ? row->GetLevel(level) : nullptr;
}
}

void PlayerProfile::ReportEarned(std::string_view currency, int amount, EarnReason reason)
{
    // The flag tells spending from earning; the amount is passed on with the sign it came with, so
    // spenders give a positive one.
    onTransaction({currency, false, amount, NameOf(reason)});
}

void PlayerProfile::ReportSpent(std::string_view currency, int amount, SpendReason reason)
{
    onTransaction({currency, true, amount, NameOf(reason)});
}

void PlayerProfile::AddCurrency(Currency currency, int amount, EarnReason reason)
{
    // Reports the full amount, even if CapXp then cuts the XP down.
    ReportEarned(NameOf(currency), amount, reason);
    own.currencies[size_t(currency)].Add(amount);
    if (currency == Currency::XP)
        CapXp();
}

void PlayerProfile::SpendCurrency(Currency currency, int amount, SpendReason reason)
{
    ReportSpent(NameOf(currency), amount, reason);
    own.currencies[size_t(currency)].Add(-amount);
    // Keeps a running total of what was spent, apart from the balance.
    own.spent[size_t(currency)].Add(amount);
}

void PlayerProfile::CapXp()
{
    if (GetXp() <= GetMaxXp())
        return;
    own.currencies[size_t(Currency::XP)] = GetMaxXp();
    RequestSave();
}

void PlayerProfile::AddPendingCurrency(Currency currency, int amount)
{
    const PendingBagMeta& bag = GetMetaTables()->pendingBags[size_t(currency)];
    MaskedInt& pending = own.pending[size_t(currency)];
    pending.Add(amount);
    // The limit is what all bags hold together. With a capacity of 50 and 3 bags it is 150, so 140
    // plus 20 ends at 150 and the rest is lost.
    pending = std::min(int(pending), bag.capacity * bag.maxBags);
}

int PlayerProfile::RollPendingReward(Currency currency, bool isScaled) const
{
    return GetMetaTables()->pendingBags[size_t(currency)].GetAdReward(GetPendingCurrency(currency), isScaled);
}

void PlayerProfile::UpdateLifetimeExpectations()
{
    for (size_t i = 0; i < CurrencyCount; ++i)
    {
        const PendingBagMeta& bag = GetMetaTables()->pendingBags[i];
        // Worked out anew from the number of races and not added up, so repeated calls do no harm.
        // With 10 races, 30 expected and 5 from the base ad, it is 350.
        own.lifetime[i].expectation = facts.playedRaces * (bag.expectedCollected + bag.baseAd);
    }
}

void PlayerProfile::SetDisplayPending(Currency currency, float amount)
{
    own.displayPending[size_t(currency)] = std::max(amount, 0.0f);
}

void PlayerProfile::DrainDisplayPending(Currency currency, float amount)
{
    // Goes through the setter for its floor at 0, so draining more than is left ends at exactly 0.
    SetDisplayPending(currency, GetDisplayPending(currency) - amount);
}

int PlayerProfile::GetXp(bool excludesUnshown) const
{
    // XP is booked at once while the display catches up. The part not yet shown loses its
    // fraction: with 100 XP and 12.7 unshown, the result is 88.
    return GetCurrency(Currency::XP) - (excludesUnshown ? int(GetDisplayPending(Currency::XP)) : 0);
}

int PlayerProfile::GetXpLevel(bool excludesUnshown) const
{
    return GetMetaTables()->GetXpLevel(GetXp(excludesUnshown));
}

int PlayerProfile::GetXpForNextLevel(bool excludesUnshown) const
{
    const int level = GetXpLevel(excludesUnshown);
    // 0 means that there is no further level.
    return level < int(GetMetaTables()->xpLevels.size()) ? GetXpThreshold(level) : 0;
}

float PlayerProfile::GetXpLevelProgress(bool excludesUnshown) const
{
    // A level runs from the row before it to its own row. With rows of 100 and 250, 175 XP at
    // level 1 is 75 of 150, so 50 percent. At level 0 the lower bound is 0. Past the last row both
    // bounds are the same, which gives 100 and avoids dividing by zero.
    const int level = GetXpLevel(excludesUnshown);
    const int from = GetXpThreshold(level - 1);
    const int to = GetXpThreshold(level);
    const int xp = GetXp(excludesUnshown);
    return xp > to || from == to ? 100 : 100 * float(xp - from) / float(to - from);
}

int PlayerProfile::GetXpThreshold(int level) const
{
    // A negative level has threshold 0, which GetXpLevelProgress needs at level 0. A level past
    // the end gets the last row, and GetMaxXp relies on that.
    const XpLevelMeta* row = level < 0 ? nullptr : NearestOf(GetMetaTables()->xpLevels, level);
    return row ? row->xp : 0;
}

int PlayerProfile::GetMaxXp() const { return GetXpThreshold(INT32_MAX); }

void PlayerProfile::AddGachaTokens(int amount, EarnReason reason)
{
    ReportEarned("gacha_token", amount, reason);
    AddCounted(own.gachaTokens, amount);
}

void PlayerProfile::SpendGachaTokens(bool areFive)
{
    // Five plays have a fixed price of 5 tokens; only the single play is priced by the table, and
    // CanAffordGacha tests only that one.
    const int cost = areFive ? 5 : GetMetaTables()->research.tokenCost;
    ReportSpent("gacha_token", cost, SpendReason::PlayGacha);
    AddCounted(own.gachaTokens, -cost);
}

bool PlayerProfile::CanAffordGacha() const { return own.gachaTokens >= GetMetaTables()->research.tokenCost; }

int PlayerProfile::GetGachaTier() const
{
    const std::vector<int>& thresholds = GetMetaTables()->maxDifTypeThresholds;
    int tier = 0;
    // Climbs while the next threshold has been reached. With 0, 10 and 30, 12 plays give tier 1.
    // The first threshold is never compared, and an empty list gives tier 0.
    while (size_t(tier) + 1 < thresholds.size() && thresholds[size_t(tier) + 1] <= own.gachaPlays)
        ++tier;
    return tier;
}

int PlayerProfile::GetRarityCounter(PowerupRarity rarity) const
{
    return size_t(rarity) < own.rarityCounters.size() ? own.rarityCounters[size_t(rarity)] : 0;
}

void PlayerProfile::IncrementRarityCounter(PowerupRarity rarity)
{
    if (size_t(rarity) >= own.rarityCounters.size())
        return;
    int& counter = own.rarityCounters[size_t(rarity)];
    // A negative counter goes to 0 first instead of rising by one. From there it stops at the
    // limit: with a limit of 10, 9 becomes 10 and stays there.
    counter = counter < 0 ? 0 : std::min(counter + 1, GetMetaTables()->gachaRarities[size_t(rarity)].pityLimit);
}

void PlayerProfile::ResetRarityCounter(PowerupRarity rarity)
{
    if (size_t(rarity) < own.rarityCounters.size())
        own.rarityCounters[size_t(rarity)] = 0;
}

void PlayerProfile::AddBlueprints(int amount) { AddCounted(own.blueprints, amount); }
void PlayerProfile::SpendBlueprints(int amount) { AddCounted(own.blueprints, -amount); }
void PlayerProfile::AddStickies(int amount) { AddCounted(own.stickies, amount); }
void PlayerProfile::SpendStickies(int amount) { AddCounted(own.stickies, -amount); }

void PlayerProfile::AddBadgeMaterial(int material, int amount, EarnReason reason)
{
    // The cast turns a negative number into a huge one, so a single comparison refuses both ends.
    // It comes before the report so that a refused material is not reported.
    if (size_t(material) >= own.materials.size())
        return;
    ReportEarned(MaterialNames[material], amount, reason);
    AddCounted(own.materials[size_t(material)], amount);
    haveMaterialsChanged = true;
}

void PlayerProfile::SpendBadgeMaterial(int material, int amount, SpendReason reason)
{
    if (size_t(material) >= own.materials.size())
        return;
    ReportSpent(MaterialNames[material], amount, reason);
    AddCounted(own.materials[size_t(material)], -amount);
    haveMaterialsChanged = true;
}

// Only ever goes up; a lower value changes nothing.
void PlayerProfile::RaiseKudos(int value) { own.kudos = std::max(int(own.kudos), value); }

void PlayerProfile::RaiseEndlessHighscore(int score) { own.endlessHighscore = std::max(own.endlessHighscore, score); }

int PlayerProfile::GetMaxEnergy() const { return GetMetaTables()->energy.max; }

void PlayerProfile::RefillEnergy()
{
    const EnergyMeta& meta = GetMetaTables()->energy;
    const int64_t interval = int64_t(meta.refillMinutes) * 60;
    if (own.energyTime == 0 || own.energyTime > Now()) // never set, or the clock was set back
        own.energyTime = Now();
    // energyTime may grow old while energy is full. That does no harm, because TakeEnergy sets it
    // afresh when the first unit is taken.
    if (IsEnergyFull() || interval <= 0)
        return;
    const int64_t intervals = (Now() - own.energyTime) / interval;
    if (intervals <= 0)
        return;
    // Moves on by whole intervals only, so the time already waited is not lost. With 10 minutes
    // per refill and 25 gone by, 2 refills are booked and 5 minutes count towards the next.
    own.energyTime += intervals * interval;
    own.energy = int(std::clamp<int64_t>(GetEnergy() + intervals * meta.unitsPerRefill, 0, meta.max));
    RequestSave();
}

void PlayerProfile::AddEnergy(int amount, EarnReason reason)
{
    ReportEarned("energy", amount, reason);
    // The maximum is not applied here, unlike in RefillEnergy.
    own.energy.Add(amount);
}

void PlayerProfile::SpendEnergy(int amount) { TakeEnergy(amount, SpendReason::StartRunArcade); }

void PlayerProfile::SpendEnergyForRun() { TakeEnergy(GetMetaTables()->energy.runCost, SpendReason::StartRun); }

void PlayerProfile::TakeEnergy(int amount, SpendReason reason)
{
    // Must be tested before the energy is taken. Afterwards it may no longer be full, and the time
    // spent full would then count as waiting.
    if (IsEnergyFull())
        own.energyTime = Now(); // the refill begins here
    ReportSpent("energy", amount, reason);
    own.energy.Add(-amount);
    RequestSave();
}

int64_t PlayerProfile::SecondsUntilNextEnergy() const
{
    // What is left of the current interval: with 10 minutes per refill and 4 gone by, 360 seconds.
    // If no time was ever set, it is a whole interval. It can be 0 or less when a refill is due
    // but RefillEnergy has not run.
    return (own.energyTime ? own.energyTime - Now() : 0) + int64_t(GetMetaTables()->energy.refillMinutes) * 60;
}

int64_t PlayerProfile::SecondsUntilFullEnergy() const
{
    const int64_t next = SecondsUntilNextEnergy();
    if (facts.storyLabIndex == 0 || IsEnergyFull() || next <= 0)
        return 0;
    const EnergyMeta& meta = GetMetaTables()->energy;
    // The next unit takes what is left of the current interval, and the others are counted at one
    // interval each. With 360 seconds left, 10 minutes per refill and 2 of 5 units, it is 360 +
    // 600 * 2 = 1560.
    return next + int64_t(meta.refillMinutes) * 60 * (meta.max - GetEnergy() - 1);
}

void PlayerProfile::SetNumUnlocked(int count)
{
    own.jetpack.unlocked = std::clamp(count, 0, int(GetDefs<DefJetpack>().GetCount()));
}

void PlayerProfile::SetNumPurchased(int count)
{
    own.jetpack.purchased = std::clamp(count, 0, int(GetDefs<DefJetpack>().GetCount()));
}

const DefJetpack* PlayerProfile::GetSelectedJetpack() const
{
    return own.jetpack.selected ? own.jetpack.selected.Get() : GetDefs<DefJetpack>().GetNearest(0);
}

int PlayerProfile::GetSelectedJetpackIndex() const
{
    const int index = GetDefs<DefJetpack>().IndexOf(GetSelectedJetpack());
    return index < 0 ? 1 : index;
}

void PlayerProfile::SelectJetpack(const DefJetpack* jetpack) { own.jetpack.selected = jetpack; }

void PlayerProfile::SetUpgradeLevels(int health, int cannon)
{
    own.jetpack.health = health;
    own.jetpack.cannon = cannon;
}

int PlayerProfile::GetNextJetpackPrice() const
{
    const JetpackMeta* next = GetNextJetpack(own.jetpack.purchased);
    // 0 can also mean that there is no next jetpack, so CanBuyNextJetpack checks for one
    // separately.
    return next ? next->price : 0;
}

int PlayerProfile::GetNextJetpackKudos() const
{
    const JetpackMeta* next = GetNextJetpack(own.jetpack.purchased);
    return next ? next->kudosNeeded : 0;
}

bool PlayerProfile::CanAffordHealthUpgrade() const
{
    // Costs are looked up by the level reached so far. Without a row for the jetpack or level, the
    // upgrade is not affordable.
    const JetpackMeta::Level* level = GetJetpackLevel(GetSelectedJetpack(), own.jetpack.health);
    return level && GetCurrency(Currency::Coins) >= level->healthCost;
}

bool PlayerProfile::CanAffordCannonUpgrade() const
{
    const JetpackMeta::Level* level = GetJetpackLevel(GetSelectedJetpack(), own.jetpack.cannon);
    return level && GetCurrency(Currency::Coins) >= level->attackCost;
}

bool PlayerProfile::CanBuyNextJetpack() const
{
    // Looks at unlocking and price only. The kudos that the jetpack needs are left to
    // HasAffordableJetpackAction.
    return own.jetpack.purchased < own.jetpack.unlocked && GetNextJetpack(own.jetpack.purchased) &&
           GetCurrency(Currency::HC) >= GetNextJetpackPrice();
}

bool PlayerProfile::HasAffordableJetpackAction() const
{
    // Levels count from 0, so the last one is one less than their number. An upgrade already there
    // is left out even if the table has a cost for it.
    constexpr int LastLevel = JetpackProgress::LevelsPerJetpack - 1;
    return (own.jetpack.health < LastLevel && CanAffordHealthUpgrade()) ||
           (own.jetpack.cannon < LastLevel && CanAffordCannonUpgrade()) ||
           (CanBuyNextJetpack() && GetKudos() >= GetNextJetpackKudos());
}
}
