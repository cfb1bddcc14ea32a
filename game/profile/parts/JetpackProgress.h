#pragma once

#include "game/defs/DefJetpack.h"
#include "game/profile/parts/Upgrade.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
// The player's jetpacks, in the order of the content's list, and the upgrades of the selected one.
class JetpackProgress
{
public:
    static constexpr int LevelsPerJetpack = 15; // for health and cannon each

    explicit JetpackProgress(const Wallet& wallet) : wallet(wallet) {}
    void ListFields(ProfileFields<JetpackProgress>& fields);

    int GetNumUnlocked() const { return unlocked; }
    void SetNumUnlocked(int count);
    int GetNumPurchased() const { return purchased; }
    void SetNumPurchased(int count);
    const DefJetpack* GetSelected() const; // the first one when none is selected
    int GetSelectedIndex() const;
    void Select(const DefJetpack* jetpack) { selected = jetpack; }

    int GetHealthLevel() const { return health; }
    int GetCannonLevel() const { return cannon; }
    void SetUpgradeLevels(int newHealth, int newCannon);
    void ClearUpgradeLevels() { SetUpgradeLevels(0, 0); }

    int GetKudos() const { return kudos; }                               // the best run's; better jetpacks require them
    int GetRecord() const { return std::max(int(kudos), formerRecord); } // outlasts prestige
    void RaiseKudos(int value) { kudos = std::max(int(kudos), value); }

    Upgrade GetHealthUpgrade() const;
    Upgrade GetCannonUpgrade() const;
    int GetNextPrice() const; // in gems
    int GetNextKudos() const;
    bool CanBuyNext() const;
    bool HasAffordableAction() const;

    void BeginPrestige();

private:
    Upgrade GetUpgrade(int level, int JetpackMeta::Level::*cost) const;
    void MergeUpgrades(const JetpackProgress& other, const MergeTerms& terms);

    Neighbour<const Wallet> wallet;
    int unlocked = 0;
    int purchased = 0;
    DefRef<DefJetpack> selected;
    int health = 0;
    int cannon = 0;
    MaskedInt kudos;
    int formerRecord = 0; // from before the last prestige
};
}
