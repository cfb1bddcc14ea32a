/*
 * Decides which stickers the player may unlock, how full the albums are and which skin is due for
 * filling them. Unlock conditions read levels, skins and the selected jetpack from the rest of the
 * profile; only enemy kills are counted here, by tag. Counts add up from slots to pages to albums,
 * and IsComplete compares their sum. Nothing in this code asks for a save or unlocks a sticker, so
 * callers do both.
 */
#include "game/profile/parts/StickerAlbum.h"

#include "engine/core/Log.h"
#include "game/defs/DefBadge.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/DefTag.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

namespace Tavrel
{
void StickerAlbum::EnemyKills::ListFields(ProfileFields<EnemyKills>& fields)
{
    fields.Add("tag_id", &EnemyKills::tag, Merge::Local);
    // The larger amount is taken instead of the sum, so kills that both saves know of aren't
    // counted twice.
    fields.Add("amount", &EnemyKills::amount, Merge::Larger);
}

void StickerAlbum::ListFields(ProfileFields<StickerAlbum>& fields)
{
    fields.Add("stickers", &StickerAlbum::stickers, Merge::Joined);
    // Entries are matched by tag, and each matched pair is then merged by the rules in
    // EnemyKills::ListFields.
    fields.Add("enemies_defeated_list", &StickerAlbum::enemyKills, Merge::UnitedBy(&EnemyKills::tag));
    fields.Add("stickers_last_story_lab_checked", &StickerAlbum::lastLabChecked, Merge::Larger);
    fields.Add("stickers_pending_notification", &StickerAlbum::isNotificationPending, Merge::Local);
}

bool StickerAlbum::IsUnlockConditionMet(const DefSticker* sticker, bool reportsFaults) const
{
    using Type = StickerUnlock::Type;
    if (!sticker)
        return false;
    const StickerUnlock& unlock = sticker->unlock;
    // Stands first in each condition, so that && stops before Get() is used on a target that isn't
    // set. Such a sticker stays locked, and the log hears of it only if the caller asked for
    // faults.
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
        // Compared by position in the definitions: a selected jetpack that comes after the needed
        // one counts as well.
        return isSet(unlock.jetpack, "Jetpack needed") &&
               profile->jetpacks.GetSelectedIndex() >= GetDefs<DefJetpack>().IndexOf(unlock.jetpack.Get());
    case Type::PowerupUpgrade:
        return isSet(unlock.powerup, "Powerup needed") &&
               profile->powerups.GetLevel(unlock.powerup.Get()) >= unlock.amount;
    case Type::WowUpgrade:
        return isSet(unlock.wowMoment, "Wow Moment needed") &&
               profile->wowMoments.GetLevel(unlock.wowMoment.Get()) >= unlock.amount;
    case Type::BadgeUpgrade:
        return isSet(unlock.badge, "Badge needed") && profile->badges.GetLevel(unlock.badge.Get()) >= unlock.amount;
    case Type::SkinHeroUnlock:
        return isSet(unlock.heroSkin, "Skin Hero needed") && profile->wardrobe.IsUnlocked(unlock.heroSkin.Get());
    case Type::SkinJetpackUnlock:
        return isSet(unlock.jetpackSkin, "Skin Jetpack needed") &&
               profile->wardrobe.IsUnlocked(unlock.jetpackSkin.Get());
    }
    return false;
}

// Whether the test is true for any sticker that is available by now.
template <typename Function>
bool StickerAlbum::AnyAvailable(Function test) const
{
    // Stops at the first sticker that passes. Unlike Count, this also wants the album's lab to be
    // passed, so stickers the player can't reach yet are left out.
    for (const DefAlbum& album : GetDefs<DefAlbum>())
        if (IsAvailable(album))
            for (const DefAlbumPage& page : album.pages)
                for (const DefAlbumPage::Slot& slot : page.slots)
                    if (page.isReleased && slot.sticker && test(*slot.sticker))
                        return true;
    return false;
}

int StickerAlbum::GetEnemyKills(const DefEnemyTag* tag) const
{
    for (const EnemyKills& kills : enemyKills)
        if (tag && kills.tag == tag->GetId())
            return kills.amount;
    return 0;
}

void StickerAlbum::AddEnemyKills(const DefEnemyTag* tag, int amount)
{
    if (!tag)
        return;
    // Adding to an existing entry keeps one per tag, which GetEnemyKills relies on when it returns
    // the first match.
    for (EnemyKills& kills : enemyKills)
        if (kills.tag == tag->GetId())
        {
            kills.amount += amount;
            return;
        }
    enemyKills.push_back({tag->GetId(), amount});
}

bool StickerAlbum::IsEnemyTagTracked(const DefEnemyTag* tag) const
{
    // It makes no difference whether the sticker is unlocked already: its tag stays tracked.
    return tag && AnyAvailable(
                      [tag](const DefSticker& sticker) {
                          return sticker.unlock.type == StickerUnlock::Type::EnemiesDefeated &&
                                 sticker.unlock.enemyTag == tag;
                      });
}

AlbumCount StickerAlbum::Count(const DefAlbumPage& page) const
{
    AlbumCount count;
    // Empty slots count for neither number, so a page with gaps can still be full.
    for (const DefAlbumPage::Slot& slot : page.slots)
        if (slot.sticker)
        {
            ++count.total;
            count.unlocked += stickers.IsUnlocked(slot.sticker.Get());
        }
    return count;
}

AlbumCount StickerAlbum::Count(const DefAlbum& album) const
{
    AlbumCount count;
    // A disabled album gives 0 of 0, and so does a page that isn't released; neither holds back
    // IsComplete.
    for (const DefAlbumPage& page : album.pages)
        if (album.isEnabled && page.isReleased)
        {
            const AlbumCount pageCount = Count(page);
            count.unlocked += pageCount.unlocked;
            count.total += pageCount.total;
        }
    return count;
}

bool StickerAlbum::IsAvailable(const DefAlbum& album) const
{
    // The lab must be passed, not just reached: with storyLabIndex 2 the album opens at labIndex
    // 3, or at once after a prestige.
    return album.isEnabled && profile->story.HasPassedLab(album.storyLabIndex);
}

bool StickerAlbum::IsComplete() const
{
    AlbumCount all;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
    {
        const AlbumCount count = Count(album);
        all.unlocked += count.unlocked;
        all.total += count.total;
    }
    // Without stickers both sums are 0 and would be equal, and GetDueReward would hand out a skin
    // for nothing. Albums that the story hasn't opened yet are part of the sums too.
    return all.total > 0 && all.unlocked == all.total;
}

const DefHeroSkin* StickerAlbum::GetNextReward() const
{
    // The order of the definitions is the order of the rewards.
    for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
        if (skin.getBy == SkinGetBy::StickerAlbum && !profile->wardrobe.IsUnlocked(&skin))
            return &skin;
    return nullptr;
}
}
