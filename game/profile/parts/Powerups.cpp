/*
 * Manages the cards, levels and discovery of powerups, and works out what an upgrade costs.
 * GetUpgrade joins the player's level and cards with the price tables and the coins in the wallet.
 * CanUpgradeAny and IsTierComplete walk the rows of the content's table, not the player's list.
 */
#include "game/profile/parts/Powerups.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void PowerupProgress::ListFields(ProfileFields<PowerupProgress>& fields)
{
    fields.Add("powerup_", &PowerupProgress::record, Merge::Local);
    fields.Add("upgrade", &PowerupProgress::level, Merge::Larger);
    // Larger rather than the sum, so merging the same two copies again adds no cards.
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
    // Taking cards from a powerup that isn't listed must not create an entry for it.
    if (!powerup || (count < 0 && !list.Find(powerup)))
        return;
    int& cards = list.FindOrAdd(powerup).cards;
    // Taking 5 from 3 leaves 0.
    cards = std::max(cards + count, 0);
}

void Powerups::SetDiscovered(const DefPowerup* powerup, bool isDiscovered)
{
    if (PowerupProgress* entry = list.Find(powerup))
        entry->isDiscovered = isDiscovered;
    profile->RequestSave();
}

Upgrade Powerups::GetUpgrade(const DefPowerup* powerup) const
{
    const MetaTables& tables = *GetMetaTables();
    Upgrade upgrade{.level = GetLevel(powerup), .parts = GetCards(powerup)};
    // Without a row, partsNeeded, price and hasCoins keep their defaults.
    if (const PowerupMeta* row = tables.FindPowerup(powerup))
    {
        upgrade.partsNeeded = tables.GetDuplicatesNeeded(*row, upgrade.level);
        upgrade.price = tables.GetPowerupUpgradeCost(*row, upgrade.level);
        upgrade.hasCoins = wallet->Get(Currency::Coins) >= upgrade.price;
    }
    return upgrade;
}

bool Powerups::CanUpgradeAny() const
{
    const std::vector<PowerupMeta>& rows = GetMetaTables()->powerups;
    return std::any_of(rows.begin(), rows.end(),
                       [this](const PowerupMeta& row) { return GetUpgrade(row.powerup.Get()).IsAffordable(); });
}

bool Powerups::IsTierComplete(PowerupRarity tier) const
{
    const std::vector<PowerupMeta>& rows = GetMetaTables()->powerups;
    // A tier without rows counts as complete, since none_of is true when nothing matches.
    return std::none_of(rows.begin(), rows.end(),
                        [&](const PowerupMeta& row)
                        { return row.rarity == tier && GetLevel(row.powerup.Get()) < MaxUpgradeLevel; });
}
}
