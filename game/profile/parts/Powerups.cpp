#include "game/profile/parts/Powerups.h"

#include "game/defs/MaxUpgradeLevel.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
void PowerupProgress::ListFields(ProfileFields<PowerupProgress>& fields)
{
    fields.Add("powerup_", &PowerupProgress::record, Merge::Local);
    fields.Add("upgrade", &PowerupProgress::level, Merge::Larger);
    fields.Add("cards", &PowerupProgress::cards, Merge::Larger);
    fields.Add("discovered", &PowerupProgress::isDiscovered, Merge::Larger);
}

void Powerups::ListFields(ProfileFields<Powerups>& fields)
{
    fields.Object("powerup_upgrades",
                  [](ProfileFields<Powerups>& upgrades) { upgrades.Add("powerups", &Powerups::list, Merge::Joined); });
}

void Powerups::AddCards(const DefPowerup* powerup, int count)
{
    if (!powerup || (count < 0 && !list.Find(powerup)))
        return;
    int& cards = list.FindOrAdd(powerup).cards;
    cards = std::max(cards + count, 0);
}

void Powerups::SetDiscovered(const DefPowerup* powerup, bool isDiscovered)
{
    if (PowerupProgress* entry = list.Find(powerup))
        entry->isDiscovered = isDiscovered;
    profile->RequestSave();
}

bool Powerups::CanUpgradeAny() const
{
    const MetaTables& tables = *GetMetaTables();
    return std::any_of(tables.powerups.begin(), tables.powerups.end(),
                       [&](const PowerupMeta& row)
                       {
                           const PowerupProgress& entry = list.Get(row.powerup.Get());
                           return entry.CanRise() &&
                                  wallet->Get(Currency::Coins) >= tables.GetPowerupUpgradeCost(row, entry.level) &&
                                  entry.cards >= tables.GetDuplicatesNeeded(row, entry.level);
                       });
}

bool Powerups::IsTierComplete(PowerupRarity tier) const
{
    const std::vector<PowerupMeta>& rows = GetMetaTables()->powerups;
    return std::none_of(rows.begin(), rows.end(),
                        [&](const PowerupMeta& row)
                        { return row.rarity == tier && GetLevel(row.powerup.Get()) < MaxUpgradeLevel; });
}
}
