/*
 * Keeps one progress entry per ride in a list that is saved with the profile, and answers what the
 * next upgrade takes. Most methods pass straight through to the list; GetUpgrade also reads the
 * wallet and the materials, which are held as const.
 */
#pragma once

#include "game/defs/DefWowMoment.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/ProgressList.h"
#include "game/profile/parts/Upgrade.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
// The ride itself and its level come from the base; only what is particular to rides is added
// here.
struct WowMomentProgress : Progress<DefWowMoment>
{
    void ListFields(ProfileFields<WowMomentProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    bool isDiscovered = false;
    int uses = 0;
};

// The player's rides. Level -1: not owned.
class WowMoments
{
public:
    WowMoments(ProfileContext& profile, const Wallet& wallet, const Materials& materials)
        : profile(profile), wallet(wallet), materials(materials)
    {
    }
    void ListFields(ProfileFields<WowMoments>& fields);

    int GetLevel(const DefWowMoment* moment) const { return list.GetLevel(moment); }
    // Asks for no save itself, in contrast to SetDiscovered and AddUse.
    void SetLevel(const DefWowMoment* moment, int level) { list.SetLevel(moment, level); }
    bool IsDiscovered(const DefWowMoment* moment) const { return list.Get(moment).isDiscovered; }
    void SetDiscovered(const DefWowMoment* moment, bool isDiscovered); // saves
    int GetUses(const DefWowMoment* moment) const { return list.Get(moment).uses; }
    void AddUse(const DefWowMoment* moment); // saves

    int CountUnlocked() const { return list.CountOwned(); }
    Upgrade GetUpgrade(const DefWowMoment* moment) const;
    bool CanUpgradeAny() const;
    void UnlockAll() { list.UnlockAll(); }
    void BeginPrestige();

private:
    Neighbour<ProfileContext> profile;
    Neighbour<const Wallet> wallet;
    Neighbour<const Materials> materials;
    ProgressList<WowMomentProgress> list;
};
}
