/*
 * Tracks level, discovery and uses of the rides and works out whether the next level can be paid.
 * The price comes from the meta tables, the coins from the wallet and the blueprints from the
 * materials. None of these is changed here, so paying and raising the level are up to the caller.
 */
#include "game/profile/parts/WowMoments.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void WowMomentProgress::ListFields(ProfileFields<WowMomentProgress>& fields)
{
    fields.Add("wow_moment_", &WowMomentProgress::record, Merge::Local);
    fields.Add("upgrade", &WowMomentProgress::level, Merge::Larger);
    fields.Add("discovered", &WowMomentProgress::isDiscovered, Merge::Larger);
    fields.Add("used_times", &WowMomentProgress::uses, Merge::Larger);
}

void WowMoments::ListFields(ProfileFields<WowMoments>& fields)
{
    fields.Object("wow_moments_upgrades", [](ProfileFields<WowMoments>& upgrades)
                  { upgrades.Add("wow_moments", &WowMoments::list, Merge::Joined); });
}

void WowMoments::SetDiscovered(const DefWowMoment* moment, bool isDiscovered)
{
    // A ride without an entry is left alone, and none is made for it.
    if (WowMomentProgress* entry = list.Find(moment))
        entry->isDiscovered = isDiscovered;
    profile->RequestSave();
}

void WowMoments::AddUse(const DefWowMoment* moment)
{
    if (WowMomentProgress* entry = list.Find(moment))
        ++entry->uses;
    profile->RequestSave();
}

Upgrade WowMoments::GetUpgrade(const DefWowMoment* moment) const
{
    Upgrade upgrade{.level = GetLevel(moment), .parts = materials->GetBlueprints()};
    if (const WowMomentMeta* row = GetMetaTables()->FindWowMoment(moment))
    {
        // A ride that isn't owned has level -1 and is priced with the values of level 0.
        const int level = std::max(upgrade.level, 0);
        upgrade.partsNeeded = row->GetXpNeeded(level);
        upgrade.price = row->GetCost(level);
        upgrade.hasCoins = wallet->Get(Currency::Coins) >= upgrade.price;
    }
    return upgrade;
}

bool WowMoments::CanUpgradeAny() const
{
    const std::vector<WowMomentMeta>& rows = GetMetaTables()->wowMoments;
    return std::any_of(rows.begin(), rows.end(),
                       [this](const WowMomentMeta& row) { return GetUpgrade(row.moment.Get()).IsAffordable(); });
}

void WowMoments::BeginPrestige()
{
    // Asks for the entry, not the level, so a ride that is already listed keeps its level.
    for (const DefWowMoment& moment : GetDefs<DefWowMoment>())
        if (!list.Find(&moment) && moment.name != "WOW_VOID_JUMPER_NAME") // that one is a reward
            SetLevel(&moment, 0);
}
}
