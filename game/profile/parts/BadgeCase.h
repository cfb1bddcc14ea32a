/*
 * Declares the player's collection of badges together with the slots that hold them. Levels and
 * flags live in one progress list, while a slot only refers to a badge, so moving a badge between
 * slots never touches its progress. The wallet, materials and sections are neighbours that are
 * only read: GetUpgrade tells what an upgrade costs, but paying is left to the caller.
 */
#pragma once

#include "game/defs/DefBadge.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/ProgressList.h"
#include "game/profile/parts/Upgrade.h"
#include "game/profile/parts/Wallet.h"

namespace Tavrel
{
struct BadgeProgress : Progress<DefBadge>
{
    void ListFields(ProfileFields<BadgeProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    // Set from outside through SetDiscovered, whereas isTried is set here by MarkEquippedTried.
    bool isDiscovered = false;
    bool isTried = false;
};

struct BadgeSlot
{
    void ListFields(ProfileFields<BadgeSlot>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    bool isUnlocked = false;
    DefRef<DefBadge> badge;
    // Not stored, so it is false again after loading.
    bool isJustEquipped = false;
};

// The player's badges and the three slots to wear them in. Level -1: not owned.
class BadgeCase
{
public:
    BadgeCase(ProfileContext& profile, const Wallet& wallet, const Materials& materials, const GameSections& sections);
    void ListFields(ProfileFields<BadgeCase>& fields);

    int GetLevel(const DefBadge* badge) const { return list.GetLevel(badge); }
    void SetLevel(const DefBadge* badge, int level);
    // Level 0 is already owned; only -1 is not.
    bool IsUnlocked(const DefBadge* badge) const { return GetLevel(badge) >= 0; }
    bool IsDiscovered(const DefBadge* badge) const { return list.Get(badge).isDiscovered; }
    void SetDiscovered(const DefBadge* badge, bool isDiscovered); // saves
    float GetValue(const DefBadge* badge) const;                  // 0 unless the badge is worn

    int CountUnlocked() const { return list.CountOwned(); }
    int CountTried() const;
    bool HasUndiscovered() const;
    BadgeUpgrade GetUpgrade(const DefBadge* badge) const;
    bool CanUpgradeAny() const;
    void UnlockAll() { list.UnlockAll(); }

    // Slots; indices are clamped
    const BadgeSlot& GetSlot(int index) const { return slots[size_t(std::clamp(index, 0, 2))]; }
    bool IsSlotUnlocked(int index) const { return GetSlot(index).isUnlocked; }
    void UnlockSlot(int index);                                        // saves
    // A badge worn in another slot changes places with the one in this slot.
    void Equip(int index, const DefBadge* badge, bool isJustEquipped); // saves; null empties the slot
    void ClearSlotFlags();
    void MarkEquippedTried(); // saves
    bool IsEquipped(const DefBadge* badge) const;
    int CountEquipped() const;
    int CountUnlockedSlots() const;
    void AppendEquippedNames(AsciiString& text) const;

    // With the gemology badge, a gem regularly replaces a coin.
    void UpdateGemology(bool keepsProgress = false);
    // With a target of 40 and a counter of 15, 25 coins are left.
    int GetCoinsUntilGem() const { return gemologyTarget - gemologyCounter; } // 0: the next run decides
    void SetCoinsUntilGem(int count);

private:
    Neighbour<ProfileContext> profile;
    Neighbour<const Wallet> wallet;
    Neighbour<const Materials> materials;
    Neighbour<const GameSections> sections;
    ProgressList<BadgeProgress> list;
    // In a new game only the first slot is open; the other two elements get the default, which is
    // locked.
    std::array<BadgeSlot, 3> slots{BadgeSlot{.isUnlocked = true, .badge = {}, .isJustEquipped = false}};
    int gemologyTarget = 0;
    int gemologyCounter = 0;
};
}
