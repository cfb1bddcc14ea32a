/*
 * Tracks how many jetpacks are unlocked and bought, which one is selected with its two upgrade
 * levels, and the kudos earned. Prices come from the meta tables and balances from the wallet,
 * which is only read here. ListFields handles saving, loading and merging, while BeginPrestige
 * starts the progress over but keeps the kudos record.
 */
#include "game/profile/parts/JetpackProgress.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
namespace
{
// Levels below 1 become 0, and the cap grows with the jetpacks: with two of them, level 40 becomes
// 15 * 2 - 1 = 29.
int ClampUpgrade(int level, int jetpacks)
{
    return level < 1 ? 0 : std::min(level, JetpackProgress::LevelsPerJetpack * jetpacks - 1);
}

// The number bought is also the index of the next jetpack: with two bought, it sits at index 2.
// Null once the whole list is bought.
const JetpackMeta* GetNext(int purchased)
{
    const auto& jetpacks = GetDefs<DefJetpack>();
    return size_t(purchased) < jetpacks.GetCount() ? GetMetaTables()->FindJetpack(&jetpacks[size_t(purchased)])
                                                   : nullptr;
}
}

void JetpackProgress::ListFields(ProfileFields<JetpackProgress>& fields)
{
    using Fields = ProfileFields<JetpackProgress>;
    fields.Object("jetpack",
                  [](Fields& jetpack)
                  {
                      jetpack.Add("num_unlocked", &JetpackProgress::unlocked, Merge::LargerOfPrestige);
                      jetpack.Add("num_purchased", &JetpackProgress::purchased, Merge::LargerOfPrestige);
                      jetpack.Add("selected_", &JetpackProgress::selected, Merge::Together);
                      jetpack.Object("upgrade",
                                     [](Fields& upgrade)
                                     {
                                         upgrade.Add("health", &JetpackProgress::health, Merge::Together);
                                         upgrade.Add("cannon", &JetpackProgress::cannon, Merge::Together);
                                     });
                  });
    fields.Add("kudos", &JetpackProgress::kudos, Merge::LargerOfPrestige);
    fields.Add("former_kudos_record", &JetpackProgress::formerRecord, Merge::Larger);
    // Selection, health and cannon are marked Together, which does nothing by itself;
    // MergeUpgrades decides on the three at once, so that levels stay with their jetpack.
    fields.MergeTogether(std::mem_fn(&JetpackProgress::MergeUpgrades));
    if (fields.IsReading()) // the content may have changed since
    {
        SetNumUnlocked(unlocked);
        // Must come before the next step, whose cap depends on the clamped number.
        SetNumPurchased(purchased);
        SetUpgradeLevels(ClampUpgrade(health, purchased), ClampUpgrade(cannon, purchased));
    }
}

// The better jetpack wins, with its own upgrades.
void JetpackProgress::MergeUpgrades(const JetpackProgress& other, const MergeTerms& terms)
{
    const auto getIndex = [](const JetpackProgress& progress)
    { return GetDefs<DefJetpack>().IndexOf(progress.selected.Get()); };
    // Index 4 against 2 gives a lead of 2, and at equal prestige the other selection and levels
    // replace these. At 0 the higher of each level is kept; a negative lead or a lower prestige
    // changes nothing.
    const int lead = getIndex(other) - getIndex(*this);
    if (terms.prestige > 0 || (terms.prestige == 0 && lead > 0))
    {
        selected = other.selected;
        SetUpgradeLevels(other.health, other.cannon);
    }
    else if (terms.prestige == 0 && lead == 0)
        SetUpgradeLevels(std::max(health, other.health), std::max(cannon, other.cannon));
}

void JetpackProgress::SetNumUnlocked(int count)
{
    unlocked = std::clamp(count, 0, int(GetDefs<DefJetpack>().GetCount()));
}

void JetpackProgress::SetNumPurchased(int count)
{
    purchased = std::clamp(count, 0, int(GetDefs<DefJetpack>().GetCount()));
}

const DefJetpack* JetpackProgress::GetSelected() const
{
    return selected ? selected.Get() : GetDefs<DefJetpack>().GetNearest(0);
}

int JetpackProgress::GetSelectedIndex() const
{
    const int index = GetDefs<DefJetpack>().IndexOf(GetSelected());
    return index < 0 ? 1 : index;
}

void JetpackProgress::SetUpgradeLevels(int newHealth, int newCannon)
{
    health = newHealth;
    cannon = newCannon;
}

Upgrade JetpackProgress::GetHealthUpgrade() const { return GetUpgrade(health, &JetpackMeta::Level::healthCost); }
Upgrade JetpackProgress::GetCannonUpgrade() const { return GetUpgrade(cannon, &JetpackMeta::Level::attackCost); }

Upgrade JetpackProgress::GetUpgrade(int level, int JetpackMeta::Level::*cost) const
{
    const JetpackMeta* row = GetMetaTables()->FindJetpack(GetSelected());
    const JetpackMeta::Level* costs = row ? row->GetLevel(level) : nullptr;
    Upgrade upgrade{.level = level, .highest = LevelsPerJetpack - 1};
    // Without a row or level, price and hasCoins keep their defaults.
    if (costs)
    {
        upgrade.price = costs->*cost;
        upgrade.hasCoins = wallet->Get(Currency::Coins) >= upgrade.price;
    }
    return upgrade;
}

int JetpackProgress::GetNextPrice() const
{
    const JetpackMeta* next = GetNext(purchased);
    return next ? next->price : 0;
}

int JetpackProgress::GetNextKudos() const
{
    const JetpackMeta* next = GetNext(purchased);
    return next ? next->kudosNeeded : 0;
}

bool JetpackProgress::CanBuyNext() const
{
    // GetNext is tested on its own because GetNextPrice returns 0 when nothing is left to buy.
    // Kudos aren't checked here; HasAffordableAction adds that.
    return purchased < unlocked && GetNext(purchased) && wallet->Get(Currency::HC) >= GetNextPrice();
}

bool JetpackProgress::HasAffordableAction() const
{
    return GetHealthUpgrade().IsAffordable() || GetCannonUpgrade().IsAffordable() ||
           (CanBuyNext() && GetKudos() >= GetNextKudos());
}

void JetpackProgress::BeginPrestige()
{
    // Read before the reset below wipes it. With 900 kudos and a former record of 700, 900 is
    // carried over, and GetRecord still gives 900 though kudos restart at 300.
    const int record = GetRecord();
    *this = JetpackProgress(*wallet);
    formerRecord = record;
    SetNumUnlocked(1);
    SetNumPurchased(1);
    Select(GetDefs<DefJetpack>().GetNearest(0));
    kudos = 300;
}
}
