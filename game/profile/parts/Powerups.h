/*
 * Keeps a level, a card count and a discovered flag for each power-up in one ProgressList and
 * answers questions about a power-up by looking up its entry. A power-up without an entry reads as
 * level -1, no cards and not discovered, and such a look-up adds nothing. Adding and removing
 * cards share one path, AddCards, with removal as a negative count.
 */
#pragma once

#include "game/defs/DefPowerup.h"
#include "game/profile/parts/ProgressList.h"
#include "game/profile/parts/Upgrade.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
struct PowerupProgress : Progress<DefPowerup>
{
    void ListFields(ProfileFields<PowerupProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    int cards = 0;
    bool isDiscovered = false;
};

// The player's power-ups and their cards. Level -1: not owned, but there may be cards already.
class Powerups
{
public:
    Powerups(ProfileContext& profile, const Wallet& wallet) : profile(profile), wallet(wallet) {}
    void ListFields(ProfileFields<Powerups>& fields);

    int GetLevel(const DefPowerup* powerup) const { return list.GetLevel(powerup); }
    void SetLevel(const DefPowerup* powerup, int level) { list.SetLevel(powerup, level); }
    int GetCards(const DefPowerup* powerup) const { return list.Get(powerup).cards; }
    void AddCards(const DefPowerup* powerup, int count);
    void RemoveCards(const DefPowerup* powerup, int count) { AddCards(powerup, -count); }
    bool IsDiscovered(const DefPowerup* powerup) const { return list.Get(powerup).isDiscovered; }
    void SetDiscovered(const DefPowerup* powerup, bool isDiscovered); // saves

    int CountUnlocked() const { return list.CountOwned(); }
    Upgrade GetUpgrade(const DefPowerup* powerup) const;
    bool CanUpgradeAny() const;
    bool IsTierComplete(PowerupRarity tier) const; // all at their highest level
    // Lifts entries from level -1 to 0 and leaves higher levels alone; a power-up without an entry
    // stays unowned.
    void UnlockAll() { list.UnlockAll(); }

private:
    Neighbour<ProfileContext> profile;
    Neighbour<const Wallet> wallet;
    ProgressList<PowerupProgress> list;
};
}
