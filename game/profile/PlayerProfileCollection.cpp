/*
 * Keeps the levels, unlocks and equipment of power-ups, wow moments, badges and skins, and works
 * out which stickers and album rewards the player can have. Methods read and change the shared
 * record `own`, while prices and thresholds come from the meta tables and the definitions. The
 * upgrade checks join an entry's level with the coins, cards, blueprints or materials it costs.
 * Sticker conditions draw on those same levels, on enemy kills and on unlocked skins, and the
 * album counts build up from page to album to the whole collection. Setters that do not request a
 * save leave that to their caller.
 */
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefTag.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

namespace Tavrel
{
namespace
{
// The top level itself, not a count of levels: an entry at 8 can still rise to 9, and one at 9 is
// finished.
constexpr int MaxLevel = 9; // of power-ups, wow moments and badges

// UnlockEverything lifts negative levels to 0, so a negative level is an entry that has yet to be
// unlocked. Such an entry has nothing to upgrade and is refused here along with finished ones.
bool CanRise(int level) { return level >= 0 && level < MaxLevel; }

// What somebody wears who has chosen nothing
template <typename T>
const T* GetFirstSkin()
{
    // Random entries are passed over because ResolveHeroSkin uses this result in place of a random
    // choice and needs a concrete skin.
    for (const T& skin : GetDefs<T>())
        if (skin.isUnlockedByDefault && !skin.isRandom)
            return &skin;
    // Reached only when no skin qualifies. Neither flag is looked at here.
    return GetDefs<T>().GetNearest(0);
}
}

void PlayerProfile::SetPowerupLevel(const DefPowerup* powerup, int level)
{
    if (powerup)
        own.powerups.SetLevel(powerup, level);
}

// No entry reads as 0 cards, so the caller cannot tell a power-up that was never found from one
// whose cards are used up.
int PlayerProfile::GetPowerupCards(const DefPowerup* powerup) const
{
    const PowerupProgress* entry = own.powerups.Find(powerup);
    return entry ? entry->cards : 0;
}

void PlayerProfile::AddPowerupCards(const DefPowerup* powerup, int count)
{
    if (powerup)
        AddCards(own.powerups, powerup, count);
}

// Removal is an addition of the negated count, so whatever limits AddCards sets on the number of
// cards apply in both directions.
void PlayerProfile::RemovePowerupCards(const DefPowerup* powerup, int count) { AddPowerupCards(powerup, -count); }

bool PlayerProfile::IsPowerupDiscovered(const DefPowerup* powerup) const
{
    const PowerupProgress* entry = own.powerups.Find(powerup);
    return entry && entry->isDiscovered;
}

void PlayerProfile::SetPowerupDiscovered(const DefPowerup* powerup, bool isDiscovered)
{
    // Without an entry there is nowhere to keep the flag and it is dropped; the save is requested
    // either way.
    if (PowerupProgress* entry = own.powerups.Find(powerup))
        entry->isDiscovered = isDiscovered;
    RequestSave();
}

bool PlayerProfile::CanUpgradeAnyPowerup() const
{
    const MetaTables& tables = *GetMetaTables();
    // One row must meet all three conditions; coins enough for one power-up and cards enough for
    // another do not count. The cost tables are asked with the current level, so going from 3 to 4
    // is priced at 3. CanRise comes first so that they are not asked with a negative or finished
    // level.
    return std::any_of(tables.powerups.begin(), tables.powerups.end(),
                       [&](const PowerupMeta& row)
                       {
                           const int level = GetPowerupLevel(row.powerup.Get());
                           return CanRise(level) &&
                                  GetCurrency(Currency::Coins) >= tables.GetPowerupUpgradeCost(row, level) &&
                                  GetPowerupCards(row.powerup.Get()) >= tables.GetDuplicatesNeeded(row, level);
                       });
}

bool PlayerProfile::IsPowerupTierComplete(PowerupRarity tier) const
{
    const std::vector<PowerupMeta>& rows = GetMetaTables()->powerups;
    // Power-ups that are still locked have a level below 9 and so keep the tier incomplete. A tier
    // without rows counts as complete.
    return std::none_of(rows.begin(), rows.end(),
                        [&](const PowerupMeta& row)
                        { return row.rarity == tier && GetPowerupLevel(row.powerup.Get()) < MaxLevel; });
}

void PlayerProfile::SetWowMomentLevel(const DefWowMoment* moment, int level)
{
    if (moment)
        own.wowMoments.SetLevel(moment, level);
}

bool PlayerProfile::IsWowMomentDiscovered(const DefWowMoment* moment) const
{
    const WowMomentProgress* entry = own.wowMoments.Find(moment);
    return entry && entry->isDiscovered;
}

void PlayerProfile::SetWowMomentDiscovered(const DefWowMoment* moment, bool isDiscovered)
{
    if (WowMomentProgress* entry = own.wowMoments.Find(moment))
        entry->isDiscovered = isDiscovered;
    RequestSave();
}

int PlayerProfile::GetWowMomentUses(const DefWowMoment* moment) const
{
    const WowMomentProgress* entry = own.wowMoments.Find(moment);
    return entry ? entry->uses : 0;
}

void PlayerProfile::AddWowMomentUse(const DefWowMoment* moment)
{
    // Uses are counted only for a moment that has an entry; for others GetWowMomentUses goes on
    // answering 0.
    if (WowMomentProgress* entry = own.wowMoments.Find(moment))
        ++entry->uses;
    RequestSave();
}

bool PlayerProfile::CanUpgradeAnyWowMoment() const
{
    const std::vector<WowMomentMeta>& rows = GetMetaTables()->wowMoments;
    // Power-ups need cards of their own, but wow moments share one stock of blueprints. Two
    // moments can therefore both look affordable when there are blueprints for only one of them.
    return std::any_of(rows.begin(), rows.end(),
                       [&](const WowMomentMeta& row)
                       {
                           const int level = GetWowMomentLevel(row.moment.Get());
                           return CanRise(level) && GetCurrency(Currency::Coins) >= row.GetCost(level) &&
                                  own.blueprints >= row.GetXpNeeded(level);
                       });
}

void PlayerProfile::SetBadgeLevel(const DefBadge* badge, int level)
{
    if (!badge)
        return;
    own.badges.SetLevel(badge, level);
    // The Gemology target is drawn from the badge's level, so a new level would leave the stored
    // target out of date.
    if (badge->type == DefBadge::Type::Gemology)
        UpdateGemology();
}

bool PlayerProfile::IsBadgeDiscovered(const DefBadge* badge) const
{
    const BadgeProgress* entry = own.badges.Find(badge);
    return entry && entry->isDiscovered;
}

void PlayerProfile::SetBadgeDiscovered(const DefBadge* badge, bool isDiscovered)
{
    if (BadgeProgress* entry = own.badges.Find(badge))
        entry->isDiscovered = isDiscovered;
    RequestSave();
}

// Draws the value with the global random generator, so two calls may give different results. Code
// that needs a steady value has to store it, as UpdateGemology does with its target. A badge that
// is locked or not equipped is worth 0.
float PlayerProfile::GetBadgeValue(const DefBadge* badge) const
{
    return IsBadgeUnlocked(badge) && IsBadgeEquipped(badge)
               ? badge->DrawValue(GetBadgeLevel(badge), Random::GetGlobal())
               : 0;
}

bool PlayerProfile::CanUpgradeAnyBadge() const
{
    const MetaTables& tables = *GetMetaTables();
    const auto canPay = [&](const BadgeMeta& row, int level)
    {
        // A level may use fewer than three materials; a slot for which the table returns no cost
        // is skipped. The first material that falls short settles the answer before coins are
        // looked at.
        for (int slot = 0; slot < 3; ++slot)
            if (const auto cost = tables.GetBadgeMaterialCost(row, level, slot);
                cost && GetBadgeMaterial(cost->material) < cost->amount)
                return false;
        return GetCurrency(Currency::Coins) >= tables.GetBadgeCoinCost(row, level);
    };
    return std::any_of(tables.badges.begin(), tables.badges.end(),
                       [&](const BadgeMeta& row)
                       {
                           const int level = GetBadgeLevel(row.badge.Get());
                           // The level is tested first because canPay looks up costs by level.
                           return CanRise(level) && canPay(row, level);
                       });
}

bool PlayerProfile::HasUndiscoveredBadge() const
{
    const std::vector<BadgeMeta>& rows = GetMetaTables()->badges;
    // Locked badges are left out, since otherwise a badge that the player cannot have yet would
    // keep the answer true.
    return std::any_of(rows.begin(), rows.end(),
                       [&](const BadgeMeta& row)
                       { return IsBadgeUnlocked(row.badge.Get()) && !IsBadgeDiscovered(row.badge.Get()); });
}

int PlayerProfile::CountTriedBadges() const
{
    const std::vector<BadgeMeta>& rows = GetMetaTables()->badges;
    // Goes through the meta table and not the saved entries, so a saved badge that has no row in
    // the table is not counted.
    return int(std::count_if(rows.begin(), rows.end(),
                             [&](const BadgeMeta& row)
                             {
                                 const BadgeProgress* entry = own.badges.Find(row.badge.Get());
                                 return entry && entry->isTried;
                             }));
}

void PlayerProfile::MarkEquippedBadgesTried()
{
    // While the section is locked nothing is marked and no save is requested.
    if (!IsSectionUnlocked(GameSection::Badges))
        return;
    // A slot can hold a badge while it is still locked; that badge is not marked. The null from an
    // empty or unknown place ends in the same test.
    for (const BadgeSlot& place : own.badgeSlots)
        if (BadgeProgress* entry = place.isUnlocked ? own.badges.Find(place.badge.Get()) : nullptr)
            entry->isTried = true;
    RequestSave();
}

// Draws a new target and starts the counter again. To be called whenever the value of the Gemology
// badge may have changed, as SetBadgeLevel does.
void PlayerProfile::UpdateGemology(bool keepsProgress)
{
    for (const DefBadge& badge : GetDefs<DefBadge>())
        if (badge.type == DefBadge::Type::Gemology)
        {
            // The fraction is cut off, so a drawn 7.9 gives a target of 7. If the badge is not
            // equipped the value is 0, and so is the target.
            own.gemologyTarget = int(GetBadgeValue(&badge));
            const int half = own.gemologyTarget / 2;
            // Kept progress is either half the target or nothing. With a target of 7 the half is
            // 3: a counter of 5 becomes 3, while a counter of 3 or 2 becomes 0. Without
            // keepsProgress it is 0 in any case.
            own.gemologyCounter = keepsProgress && own.gemologyCounter > half ? half : 0;
        }
}

void PlayerProfile::IncrementGemologyCounter()
{
    // The comparison adds 1 for an unlocked Gemology badge and 0 for the rest. The badge need not
    // be equipped for the counter to rise, though the target is 0 without it.
    for (const DefBadge& badge : GetDefs<DefBadge>())
        own.gemologyCounter += badge.type == DefBadge::Type::Gemology && IsBadgeUnlocked(&badge);
}

void PlayerProfile::UnlockBadgeSlot(int index)
{
    // An index outside the three slots goes to the nearest one: -1 unlocks slot 0 and 7 unlocks
    // slot 2.
    own.badgeSlots[size_t(std::clamp(index, 0, 2))].isUnlocked = true;
    RequestSave();
}

// Puts a badge into a slot, or empties the slot when the badge is null. Whether the slot is
// unlocked is not checked here; that is up to the caller. As in UnlockBadgeSlot, the index is
// clamped to 0 to 2.
void PlayerProfile::EquipBadge(int index, const DefBadge* badge, bool isJustEquipped)
{
    BadgeSlot& place = own.badgeSlots[size_t(std::clamp(index, 0, 2))];
    // Keeps a badge from being in two slots by swapping. If the slots hold X, Y, Z and Z goes into
    // slot 0, the result is Z, Y, X. Null is left out because several slots may be empty at once.
    for (BadgeSlot& other : own.badgeSlots)
        if (badge && &other != &place && other.badge == badge)
        {
            // Must happen before place.badge is overwritten below, or the badge that makes room
            // would be lost. Both slots of a swap get the flag, since both have changed.
            other.badge = place.badge;
            other.isJustEquipped = isJustEquipped;
        }
    place.badge = badge;
    place.isJustEquipped = isJustEquipped;
    RequestSave();
}

// Requests no save, unlike the other slot methods here.
void PlayerProfile::ClearBadgeSlotFlags()
{
    for (BadgeSlot& place : own.badgeSlots)
        place.isJustEquipped = false;
}

bool PlayerProfile::IsBadgeEquipped(const DefBadge* badge) const
{
    // The null test matters because an empty slot would otherwise match a null badge. With arcade
    // mode disabled nothing counts as equipped, and so GetBadgeValue gives 0 as well.
    return badge && GetDefs<DefGameMode>().isArcadeEnabled &&
           std::any_of(own.badgeSlots.begin(), own.badgeSlots.end(),
                       [badge](const BadgeSlot& place) { return place.badge == badge; });
}

int PlayerProfile::CountEquippedBadges() const
{
    // Counts filled slots whatever their lock, and even when arcade mode is disabled, so it can
    // exceed 0 while IsBadgeEquipped answers false.
    return int(std::count_if(own.badgeSlots.begin(), own.badgeSlots.end(),
                             [](const BadgeSlot& place) { return bool(place.badge); }));
}

int PlayerProfile::CountUnlockedBadgeSlots() const
{
    return int(std::count_if(own.badgeSlots.begin(), own.badgeSlots.end(),
                             [](const BadgeSlot& place) { return place.isUnlocked; }));
}

// Adds to the text without clearing it. The separator is empty until the first name is out, so an
// empty slot leaves no stray comma: X, nothing, Z gives "X,Z".
void PlayerProfile::AppendEquippedBadgeNames(AsciiString& text) const
{
    const char* separator = "";
    for (const BadgeSlot& place : own.badgeSlots)
        if (place.badge)
        {
            text += separator;
            text += place.badge->name;
            separator = ",";
        }
}

void PlayerProfile::SetHeroSkinUnlocked(const DefHeroSkin* skin, bool isUnlocked)
{
    own.heroSkins.Set(skin, isUnlocked);
    RequestSave();
}

void PlayerProfile::SetJetpackSkinUnlocked(const DefJetpackSkin* skin, bool isUnlocked)
{
    own.jetpackSkins.Set(skin, isUnlocked);
    RequestSave();
}

void PlayerProfile::SetWowSkinUnlocked(const DefWowSkin* skin, bool isUnlocked)
{
    own.wowSkins.Set(skin, isUnlocked);
    RequestSave();
}

void PlayerProfile::UnlockEverything()
{
    SetAllAvatarsUnlocked(true);
    SetAllStickersUnlocked(true);
    SetAllTrophiesUnlocked(true);
    SetAllFactoryEventsUnlocked(true);
    const auto raise = [](auto& progress)
    {
        // Lifts locked entries to level 0 and leaves higher levels alone. Only entries that these
        // collections hold are reached.
        for (auto& entry : progress)
            entry.level = std::max(entry.level, 0);
    };
    raise(own.powerups);
    raise(own.wowMoments);
    raise(own.badges);
    own.heroSkins.SetAll(true);
    own.jetpackSkins.SetAll(true);
    own.wowSkins.SetAll(true);
}

// The result may be a random entry, which is a choice and not a look; ResolveHeroSkin turns it
// into a skin to show.
const DefHeroSkin* PlayerProfile::GetHeroSkin() const
{
    return own.heroSkin ? own.heroSkin.Get() : GetFirstSkin<DefHeroSkin>();
}

void PlayerProfile::SetHeroSkin(const DefHeroSkin* skin)
{
    // Null is ignored, so a choice once made can be replaced here but not taken back.
    if (!skin)
        return;
    own.heroSkin = skin;
    // Counts calls and not changes: choosing the skin already worn raises it too.
    ++own.heroSkinTimes;
    RequestSave();
}

const DefHeroSkin* PlayerProfile::GetLastRandomHeroSkin() const
{
    // Checks the lock at the time of asking, so a remembered skin that is not unlocked now is not
    // handed out. Null also means that there is none remembered.
    return IsHeroSkinUnlocked(own.lastRandomHeroSkin.Get()) ? own.lastRandomHeroSkin.Get() : nullptr;
}

// Null stands for the skin being worn. A concrete skin comes back as it is, with no check that it
// is unlocked. A random one becomes the last random skin, or the default if there is none.
const DefHeroSkin* PlayerProfile::ResolveHeroSkin(const DefHeroSkin* skin) const
{
    skin = skin ? skin : GetHeroSkin();
    if (!skin || !skin->isRandom)
        return skin;
    const DefHeroSkin* last = GetLastRandomHeroSkin();
    return last ? last : GetFirstSkin<DefHeroSkin>();
}

bool PlayerProfile::AreGroupHeroSkinsUnlocked(const DefCharacterSkin* group) const
{
    // One locked skin settles it. A group to which no skin belongs counts as unlocked.
    for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
        if (skin.character == group && !IsHeroSkinUnlocked(&skin))
            return false;
    // Null is no group, so it must not pass for a complete one.
    return group != nullptr;
}

const DefJetpackSkin* PlayerProfile::GetJetpackSkin() const
{
    return own.jetpackSkin ? own.jetpackSkin.Get() : GetFirstSkin<DefJetpackSkin>();
}

void PlayerProfile::SetJetpackSkin(const DefJetpackSkin* skin)
{
    if (!skin)
        return;
    own.jetpackSkin = skin;
    ++own.jetpackSkinTimes;
    RequestSave();
}

const DefJetpackSkin* PlayerProfile::GetLastRandomJetpackSkin() const
{
    return IsJetpackSkinUnlocked(own.lastRandomJetpackSkin.Get()) ? own.lastRandomJetpackSkin.Get() : nullptr;
}

const DefWowSkin* PlayerProfile::GetEquippedWowSkin(const DefWowMoment* moment) const
{
    // The collection holds only skins; the moment that a skin belongs to is read from its
    // definition. When none is found for this moment, its default skin is used.
    for (const auto& entry : own.equippedWowSkins)
        if (moment && entry.record->wowMoment == moment)
            return entry.record.Get();
    return moment ? moment->defaultSkin.Get() : nullptr;
}

void PlayerProfile::EquipWowSkin(const DefWowMoment* moment, const DefWowSkin* skin)
{
    if (!moment)
        return;
    // The old skin has to go first. GetEquippedWowSkin returns the first match, so with two skins
    // for one moment the older could hide the new one. The new skin should belong to this moment,
    // since it is found again by its own wowMoment.
    own.equippedWowSkins.RemoveIf([moment](const DefWowSkin& worn) { return worn.wowMoment == moment; });
    own.equippedWowSkins.Set(skin, true);
    RequestSave();
}

const DefAvatar* PlayerProfile::GetUserAvatar() const
{
    return own.userAvatar ? own.userAvatar.Get() : GetDefs<DefAvatar>().defaultAvatar.Get();
}

void PlayerProfile::SetUserAvatar(const DefAvatar* avatar)
{
    if (!avatar)
        return;
    own.userAvatar = avatar;
    RequestSave();
}

// Tests only the condition of the sticker. Its price and whether the player already has it are for
// callers to check, as HasAffordableSticker does.
bool PlayerProfile::IsStickerUnlockConditionMet(const DefSticker* sticker, bool reportsFaults) const
{
    using Type = StickerUnlock::Type;
    if (!sticker)
        return false;
    const StickerUnlock& unlock = sticker->unlock;
    // Comes first in each case below that needs a target, so that an unset reference is never
    // followed. A missing target means the condition is not met, and it is logged only on request.
    const auto isSet = [&](const DefRefBase& target, std::string_view what)
    {
        if (!target.IsSet() && reportsFaults)
            Log("ERROR: Sticker '{0}' unlock method {1} not set!", sticker->GetId(), what);
        return target.IsSet();
    };
    switch (unlock.type)
    {
    case Type::Default: return true;
    case Type::EnemiesDefeated:
        return isSet(unlock.enemyTag, "Enemy Tag") && GetEnemyKills(unlock.enemyTag.Get()) >= unlock.amount;
    case Type::CoreInstalled:
        // Compares places in the list, so a later jetpack serves too: with index 4 selected, a
        // sticker that needs index 2 is met. It is the selected jetpack that counts, not the best
        // one bought.
        return isSet(unlock.jetpack, "Jetpack needed") &&
               GetSelectedJetpackIndex() >= GetDefs<DefJetpack>().IndexOf(unlock.jetpack.Get());
    case Type::PowerupUpgrade:
        // The amount is a level here and in the two cases below, whereas for enemies it is a
        // number of kills.
        return isSet(unlock.powerup, "Powerup needed") && GetPowerupLevel(unlock.powerup.Get()) >= unlock.amount;
    case Type::WowUpgrade:
        return isSet(unlock.wowMoment, "Wow Moment needed") &&
               GetWowMomentLevel(unlock.wowMoment.Get()) >= unlock.amount;
    case Type::BadgeUpgrade:
        return isSet(unlock.badge, "Badge needed") && GetBadgeLevel(unlock.badge.Get()) >= unlock.amount;
    case Type::SkinHeroUnlock:
        return isSet(unlock.heroSkin, "Skin Hero needed") && IsHeroSkinUnlocked(unlock.heroSkin.Get());
    case Type::SkinJetpackUnlock:
        return isSet(unlock.jetpackSkin, "Skin Jetpack needed") && IsJetpackSkinUnlocked(unlock.jetpackSkin.Get());
    }
    // An unlock type without a case above is never met.
    return false;
}

int PlayerProfile::GetEnemyKills(const DefEnemyTag* tag) const
{
    // Kills are kept by the tag's id, so ids are compared and not pointers. A tag without an entry
    // has 0 kills.
    for (const EnemyKills& kills : own.enemyKills)
        if (tag && kills.tag == tag->GetId())
            return kills.amount;
    return 0;
}

void PlayerProfile::AddEnemyKills(const DefEnemyTag* tag, int amount)
{
    if (!tag)
        return;
    // Adds to the existing entry so that each tag keeps only one. GetEnemyKills stops at the first
    // match and would miss the kills in a second entry.
    for (EnemyKills& kills : own.enemyKills)
        if (kills.tag == tag->GetId())
        {
            kills.amount += amount;
            return;
        }
    own.enemyKills.push_back({tag->GetId(), amount});
}

// Calls for each sticker that the player may have by now, until one answers true.
template <typename Function>
bool PlayerProfile::AnyAvailableSticker(Function test) const
{
    // Stops at the first true answer. Slots may be empty, so place.sticker is tested before it is
    // followed.
    for (const DefAlbum& album : GetDefs<DefAlbum>())
        if (IsAlbumAvailable(album))
            for (const DefAlbumPage& page : album.pages)
                for (const DefAlbumPage::Slot& place : page.slots)
                    if (page.isReleased && place.sticker && test(*place.sticker))
                        return true;
    return false;
}

bool PlayerProfile::HasAffordableSticker() const
{
    return AnyAvailableSticker(
        [this](const DefSticker& sticker)
        {
            // All three must hold for the same sticker. The first two are needed because the
            // unlock condition says nothing about owning or paying.
            return !IsStickerUnlocked(&sticker) &&
                   own.stickies >= GetMetaTables()->GetStickerPrice(sticker.priceTier) &&
                   IsStickerUnlockConditionMet(&sticker);
        });
}

bool PlayerProfile::IsEnemyTagTracked(const DefEnemyTag* tag) const
{
    // Stickers already unlocked count as well, so a tag stays tracked after its sticker is won.
    // Null is refused first, as it could match a sticker whose tag is not set.
    return tag && AnyAvailableSticker(
                      [tag](const DefSticker& sticker) {
                          return sticker.unlock.type == StickerUnlock::Type::EnemiesDefeated &&
                                 sticker.unlock.enemyTag == tag;
                      });
}

PlayerProfile::AlbumCount PlayerProfile::CountAlbumPage(const DefAlbumPage& page) const
{
    AlbumCount count;
    // Empty slots are in neither number. Whether the page is released is not looked at here;
    // CountAlbum does that.
    for (const DefAlbumPage::Slot& place : page.slots)
        if (place.sticker)
        {
            ++count.total;
            count.unlocked += IsStickerUnlocked(place.sticker.Get());
        }
    return count;
}

PlayerProfile::AlbumCount PlayerProfile::CountAlbum(const DefAlbum& album) const
{
    AlbumCount count;
    // Leaves out disabled albums and unreleased pages, but not albums that the story has yet to
    // open. Those add to the total, so IsAlbumComplete stays false until their stickers are
    // unlocked too.
    for (const DefAlbumPage& page : album.pages)
        if (album.isEnabled && page.isReleased)
        {
            const AlbumCount pageCount = CountAlbumPage(page);
            count.unlocked += pageCount.unlocked;
            count.total += pageCount.total;
        }
    return count;
}

bool PlayerProfile::IsAlbumAvailable(const DefAlbum& album) const
{
    // The player must be past the album's lab: an album with index 2 opens at 3, not at 2. After a
    // prestige the story starts over, so from then on the index no longer matters.
    return album.isEnabled && (album.storyLabIndex < facts.storyLabIndex || own.prestige > 0);
}

bool PlayerProfile::IsAlbumPageComplete(const DefAlbumPage& page) const
{
    const AlbumCount count = CountAlbumPage(page);
    // Without the first test a page with no stickers would count as complete, with 0 of 0.
    return count.total > 0 && count.unlocked == count.total;
}

bool PlayerProfile::IsAlbumComplete() const
{
    AlbumCount all;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
    {
        const AlbumCount count = CountAlbum(album);
        all.unlocked += count.unlocked;
        all.total += count.total;
    }
    // As with a page, 0 of 0 is not complete; otherwise rewards would fall due with no album
    // enabled.
    return all.total > 0 && all.unlocked == all.total;
}

// Returns one locked reward at a time, in the order of the definitions, and unlocks nothing
// itself. Once the caller has unlocked it, the next call gives the next one, and null when none is
// left.
const DefHeroSkin* PlayerProfile::GetDueAlbumReward() const
{
    if (IsAlbumComplete())
        for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
            if (skin.getBy == SkinGetBy::StickerAlbum && !IsHeroSkinUnlocked(&skin))
                return &skin;
    return nullptr;
}
}
