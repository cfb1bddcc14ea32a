/*
 * Implements badge levels, upgrades and the slots in which badges are worn. What a badge does
 * depends on three things: it is owned, it sits in a slot, and the arcade is enabled; GetValue
 * checks them all. Prices and the set of badges to look through come from the meta tables, while
 * progress comes from the list. The gemology badge has extra state, a target drawn from its value,
 * which SetLevel renews.
 */
#include "game/profile/parts/BadgeCase.h"

#include "engine/core/Random.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
void BadgeProgress::ListFields(ProfileFields<BadgeProgress>& fields)
{
    fields.Add("badge_", &BadgeProgress::record, Merge::Local);
    fields.Add("upgrade", &BadgeProgress::level, Merge::Larger);
    fields.Add("discovered", &BadgeProgress::isDiscovered, Merge::Larger);
    fields.Add("tried", &BadgeProgress::isTried, Merge::Larger);
}

void BadgeSlot::ListFields(ProfileFields<BadgeSlot>& fields)
{
    // Set before the field is added, so that a stored false still wins over this default.
    isUnlocked |= fields.IsReading(); // in the first games all slots were open, and the file didn't say so
    fields.Add("unlocked", &BadgeSlot::isUnlocked, Merge::Larger);
    fields.Add("badge_equipped", &BadgeSlot::badge, Merge::OfLongerPlayed);
}

BadgeCase::BadgeCase(ProfileContext& profile, const Wallet& wallet, const Materials& materials,
                     const GameSections& sections)
    : profile(profile), wallet(wallet), materials(materials), sections(sections)
{
}

void BadgeCase::ListFields(ProfileFields<BadgeCase>& fields)
{
    fields.Object("badges_upgrades",
                  [](ProfileFields<BadgeCase>& upgrades)
                  {
                      upgrades.Add("gemology_target", &BadgeCase::gemologyTarget, Merge::Local);
                      upgrades.Add("gemology_counter", &BadgeCase::gemologyCounter, Merge::Local);
                      upgrades.Add("badges", &BadgeCase::list, Merge::Joined);
                  });
    fields.Add("badge_slots", &BadgeCase::slots, Merge::ByField);
}

void BadgeCase::SetLevel(const DefBadge* badge, int level)
{
    // The level has to be set first, because the new gemology target is drawn from it.
    list.SetLevel(badge, level);
    if (badge && badge->type == DefBadge::Type::Gemology)
        UpdateGemology();
}

void BadgeCase::SetDiscovered(const DefBadge* badge, bool isDiscovered)
{
    if (BadgeProgress* entry = list.Find(badge))
        entry->isDiscovered = isDiscovered;
    profile->RequestSave();
}

float BadgeCase::GetValue(const DefBadge* badge) const
{
    // The value is drawn with the global random generator, so two calls can give different
    // results. Callers that need a steady value must store it.
    return IsUnlocked(badge) && IsEquipped(badge) ? badge->DrawValue(GetLevel(badge), Random::GetGlobal()) : 0;
}

int BadgeCase::CountTried() const
{
    const std::vector<BadgeMeta>& rows = GetMetaTables()->badges;
    // Counts rows of the table, so progress for a badge that has no row there isn't included.
    return int(std::count_if(rows.begin(), rows.end(),
                             [&](const BadgeMeta& row) { return list.Get(row.badge.Get()).isTried; }));
}

bool BadgeCase::HasUndiscovered() const
{
    const std::vector<BadgeMeta>& rows = GetMetaTables()->badges;
    return std::any_of(rows.begin(), rows.end(),
                       [&](const BadgeMeta& row)
                       { return IsUnlocked(row.badge.Get()) && !IsDiscovered(row.badge.Get()); });
}

BadgeUpgrade BadgeCase::GetUpgrade(const DefBadge* badge) const
{
    const MetaTables& tables = *GetMetaTables();
    BadgeUpgrade upgrade;
    upgrade.level = GetLevel(badge);
    const BadgeMeta* row = tables.FindBadge(badge);
    // A badge without a row gets only its level filled in.
    if (!row)
        return upgrade;
    upgrade.price = tables.GetBadgeCoinCost(*row, upgrade.level);
    upgrade.hasCoins = wallet->Get(Currency::Coins) >= upgrade.price;
    // Costs are packed to the front. If only slots 0 and 2 have a cost, they land in materials[0]
    // and materials[1], and partsNeeded is 2. The variable parts counts how many of them the
    // player has enough of.
    for (int slot = 0; slot < 3; ++slot)
        if (const auto cost = tables.GetBadgeMaterialCost(*row, upgrade.level, slot))
        {
            upgrade.materials[size_t(upgrade.partsNeeded++)] = *cost;
            upgrade.parts += materials->Get(cost->material) >= cost->amount;
        }
    return upgrade;
}

bool BadgeCase::CanUpgradeAny() const
{
    const std::vector<BadgeMeta>& rows = GetMetaTables()->badges;
    return std::any_of(rows.begin(), rows.end(),
                       [this](const BadgeMeta& row) { return GetUpgrade(row.badge.Get()).IsAffordable(); });
}

void BadgeCase::UnlockSlot(int index)
{
    // An index of 5 opens the last slot.
    slots[size_t(std::clamp(index, 0, 2))].isUnlocked = true;
    profile->RequestSave();
}

// Neither checks that the slot is unlocked nor renews the gemology target.
void BadgeCase::Equip(int index, const DefBadge* badge, bool isJustEquipped)
{
    BadgeSlot& place = slots[size_t(std::clamp(index, 0, 2))];
    // Has to run before the place is overwritten, as it hands over the old badge. With A and B in
    // slots 0 and 1, equipping B in slot 0 gives B and A. If the place was empty, the other slot
    // becomes empty. Null must be left out: it would match other empty slots and copy the removed
    // badge into them.
    for (BadgeSlot& other : slots)
        if (badge && &other != &place && other.badge == badge) // swap the two
        {
            other.badge = place.badge;
            other.isJustEquipped = isJustEquipped;
        }
    place.badge = badge;
    place.isJustEquipped = isJustEquipped;
    profile->RequestSave();
}

void BadgeCase::ClearSlotFlags()
{
    // No save is needed, because this flag isn't among the stored fields.
    for (BadgeSlot& slot : slots)
        slot.isJustEquipped = false;
}

void BadgeCase::MarkEquippedTried()
{
    if (!sections->IsUnlocked(GameSection::Badges))
        return;
    // A badge in a locked slot doesn't count as tried, and an empty slot finds no entry.
    for (const BadgeSlot& slot : slots)
        if (BadgeProgress* entry = slot.isUnlocked ? list.Find(slot.badge.Get()) : nullptr)
            entry->isTried = true;
    profile->RequestSave();
}

bool BadgeCase::IsEquipped(const DefBadge* badge) const
{
    // While the arcade is disabled no badge counts as worn, so GetValue gives 0 as well, although
    // the slots keep their badges.
    return badge && GetDefs<DefGameMode>().isArcadeEnabled &&
           std::any_of(slots.begin(), slots.end(), [badge](const BadgeSlot& slot) { return slot.badge == badge; });
}

int BadgeCase::CountEquipped() const
{
    return int(std::count_if(slots.begin(), slots.end(), [](const BadgeSlot& slot) { return bool(slot.badge); }));
}

int BadgeCase::CountUnlockedSlots() const
{
    return int(std::count_if(slots.begin(), slots.end(), [](const BadgeSlot& slot) { return slot.isUnlocked; }));
}

void BadgeCase::AppendEquippedNames(AsciiString& text) const
{
    // Empty until the first name has been added, so the names are joined as "a,b" without a comma
    // at either end.
    const char* separator = "";
    for (const BadgeSlot& slot : slots)
        if (slot.badge)
        {
            text += separator;
            text += slot.badge->name;
            separator = ",";
        }
}

void BadgeCase::UpdateGemology(bool keepsProgress)
{
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (badge.type == DefBadge::Type::Gemology)
        {
            // The drawn value is stored so that the distance to the next gem stays fixed until the
            // next update. It is cut to a whole number, and is 0 when the badge isn't worn.
            gemologyTarget = int(GetValue(&badge));
            const int half = gemologyTarget / 2;
            gemologyCounter = keepsProgress && gemologyCounter > half ? half : 0;
        }
}

void BadgeCase::SetCoinsUntilGem(int count)
{
    gemologyTarget = count;
    // With the counter at 0, GetCoinsUntilGem returns exactly the given count.
    gemologyCounter = 0;
}
}
