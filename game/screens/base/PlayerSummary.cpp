/*
 * Fills the elements that several screens have in common from a player's profile: name and save
 * slot, level and prestige, hero, background and badge prices. Functions that take an element
 * write below it, the others into the screen's own layout. The profile is passed in where another
 * player's may be shown, and is otherwise the current one. The level that ShowXpBar returns fits
 * ShowXpReward, which looks up the reward that follows it. All hero functions go through
 * GetFigure, which picks the names, and those that draw go on to ShowFigure.
 */
#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/WornJetpack.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/base/ScreenBase.h"

#include <ctime>

namespace Tavrel
{
// Until the player chooses a name, his hero's name is used.
AsciiString ScreenBase::GetPlayerName(const PlayerProfile& profile)
{
    const DefHeroSkin* hero = profile.wardrobe.ResolveHeroSkin();
    // If no hero skin is found either, the stored name is used even though it was never edited.
    return profile.identity.isNameFirstEdit && hero ? GetGameText(hero->name) : profile.identity.name;
}

// Who plays in this slot, how far he is, and when he last played
void ScreenBase::FillSaveSlotSummary(const Element& where, const PlayerProfile& profile, int slot)
{
    where["slot_name"].SetTextByKey("SLOT_N", slot + 1);
    where["user_name"].SetText(GetPlayerName(profile));
    // Without an avatar, the icon stays as it was.
    if (const DefAvatar* avatar = profile.identity.GetAvatar())
        where["avatar_icon"].SetPicture(avatar->icon);
    where["bar_xp_value"].SetText(Format("{0}", profile.experience.GetLevel()));
    // Stage and sector stay untouched if the story index leads to no lab.
    if (const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.story.labIndex))
    {
        where["text_stage"].SetText(lab->name);
        where["text_sector"].SetTextByKey("ACT_N", lab->actNumber);
    }

    const std::time_t saved = profile.GetSaveTime();
    // Converts to the local time zone, so the same save can show another hour after the zone
    // changes.
    std::tm time{};
    localtime_r(&saved, &time);
    where["text_time"].SetText(Format("{0}:{1}", FormatTwoDigits(time.tm_hour), FormatTwoDigits(time.tm_min)));
    where["text_date"].SetText(FormatDate(time));
    where["text_time_game"].SetTextByKey("TIME_PLAYED", FormatDuration(int64_t(profile.GetTotalTimePlayed())));
}

// One star for each of the first levels; after that, one star with a number.
void ScreenBase::ShowPrestige(const Element& where, const PlayerProfile& profile)
{
    constexpr int LastStar = 5;
    const int prestige = profile.story.GetPrestige();
    // The number starts at the last star itself: prestige 4 is an icon alone, 5 is the fifth icon
    // with a "5".
    const bool hasNumber = prestige >= LastStar;
    where.FireTrigger(prestige > 0 ? "set_show_prestige" : "set_hide_prestige");
    where.FireTrigger(hasNumber ? "set_show_text" : "set_hide_text");
    // The clamp keeps the index between 0 and 4: prestige 0 borrows the first icon while the
    // trigger hides it, and 7 stays on the fifth. The table needs an entry for each of the five
    // stars.
    const Picture& icon = GameProperties::Get().prestigeIcons[size_t(std::clamp(prestige, 1, LastStar) - 1)];
    if (!icon.texture.IsEmpty())
        where["ic_prestige"].SetPicture(icon);
    if (hasNumber)
        where["value_prestige"].SetText(Format("{0}", prestige));
}

// The bar is full at the highest level, and while a new level waits to be shown.
int ScreenBase::ShowXpBar(const PlayerProfile& profile, int hiddenLevels)
{
    // Levels that are still to be presented are taken off, so the bar shows the level the player
    // has seen so far.
    const int level = profile.experience.GetLevel(true) - hiddenLevels;
    const int lastStep = int(GetMetaTables()->xpLevels.size()) - 1;
    // Level 12 counts from GetThreshold(11). The cap makes the last two levels share a start: with
    // 50 entries, both 49 and 50 count from GetThreshold(48).
    const int start = profile.experience.GetThreshold(std::min(level, lastStep) - 1);
    const int needed = profile.experience.GetThreshold(level) - start;
    // With a start of 1000, a threshold of 1500 and 1200 points, this is 200 of 500. Points beyond
    // the threshold don't overfill the bar.
    const int gone = hiddenLevels > 0 ? needed : std::min(profile.experience.Get(true) - start, needed);
    layout["bar_xp_value"].SetText(Format("{0}", level));
    layout["xp_value"].SetTextByKey("XP_BAR", FormatThousands(gone), FormatThousands(needed));
    // The fill is an animation held at a point in time, where 1 is the full bar.
    layout["bar_fill"].SetAnimationTime("bar_fill",
                                        hiddenLevels > 0 ? 1 : profile.experience.GetLevelProgress(true) / 100);
    return level;
}

AsciiString ScreenBase::ShowXpReward(const PlayerProfile& profile, int level)
{
    const auto& levels = GetMetaTables()->xpLevels;
    // The list counts from 0, so the entry at index level is the one after this level. With 50
    // entries, level 49 still has a next reward and level 50 has none.
    const bool hasNext = level < int(levels.size());
    layout.FireTrigger(hasNext ? "show_reward" : "hide_reward");
    if (!hasNext)
    {
        // Icon and value are left as they are, and the empty name tells the caller there's nothing
        // to announce.
        layout.FireTrigger("show_final");
        return {};
    }

    // The same level can give another reward at another prestige.
    const Reward& reward = levels[size_t(level)].GetReward(profile.story.GetPrestige());
    const RewardLook look = DescribeReward(reward);
    layout["icon_xp_reward"].SetPicture(look.icon);
    // A badge slot reads "+1" whatever its amount; 1500 of something else reads "x" and the
    // grouped number, and without an amount the value is empty.
    layout["value_xp_reward"].SetText(reward.type == RewardType::BadgeSlot ? AsciiString("+1")
                                      : reward.amount > 0 ? Format("x{0}", FormatThousands(reward.amount))
                                                          : AsciiString());
    // The name is only needed where no amount is given; the title stands in if the look has no
    // value text.
    return reward.amount > 0 ? AsciiString() : GetGameText(look.value.IsEmpty() ? look.title : look.value);
}

namespace
{
// The jetpack is part of the hero's skeleton; the skin says which one.
BundleFigure::Names GetFigure(const PlayerProfile& profile, const DefHeroSkin* heroSkin,
                              const DefJetpackSkin* jetpackSkin)
{
    heroSkin = profile.wardrobe.ResolveHeroSkin(heroSkin);
    if (!jetpackSkin)
        jetpackSkin = profile.wardrobe.GetJetpackSkin();
    // Empty names are the sign for ShowFigure to change nothing.
    if (!heroSkin || !heroSkin->sprite)
        return {};
    AsciiString worn = heroSkin->sprite->skin;
    // Two skins are combined by joining their names with a plus: "a" and "b" become "a+b". If the
    // hero has no skin name, the jetpack's stands alone, without a plus in front.
    if (const DefSprite* jetpack = GetWornJetpack(jetpackSkin, profile.jetpacks.GetSelected());
        jetpack && jetpackSkin->showsBar)
        worn = worn.IsEmpty() ? jetpack->skin : worn + "+" + jetpack->skin.View();
    return {heroSkin->sprite->filename, heroSkin->sprite->filenameSkel, worn};
}

void ShowFigure(const Element& skeleton, const BundleFigure::Names& figure)
{
    // The element keeps the figure it had.
    if (figure.atlas.IsEmpty())
        return;
    skeleton.SetSkeleton(figure.atlas, figure.skeleton);
    skeleton.SetSkeletonSkin(figure.skin);
}
}

BundleFigure::Names ScreenBase::GetHeroFigure(const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    return GetFigure(*GetProfile(), heroSkin, jetpackSkin);
}

void ScreenBase::ShowHero(const Element& skeleton, const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    ShowFigure(skeleton, GetHeroFigure(heroSkin, jetpackSkin));
}

void ScreenBase::ShowHeroOf(const PlayerProfile& profile, const Element& skeleton)
{
    // The two nulls let the skins come from the given profile, which needn't be the current one.
    ShowFigure(skeleton, GetFigure(profile, nullptr, nullptr));
}

void ScreenBase::ShowEventBackground()
{
    const DefEvent* event = GetProfile()->seasons.GetCurrent();
    // An event without a picture of its own counts like no event.
    const bool hasOwn = event && !event->mainMenuBack.texture.IsEmpty();
    layout["bg_main_menu"].SetPicture(hasOwn ? event->mainMenuBack : GameProperties::Get().mainMenuBackground);
}

// The layout has room for three materials.
void ScreenBase::ShowBadgePrice(const Element& where, const BadgeUpgrade& upgrade)
{
    const std::span<const MaterialCost> materials = upgrade.GetMaterials();
    // Elements and textures are numbered from 1, so the first material goes into
    // price_badge_currency_1. The trigger after the loop tells the layout how many prices there
    // are.
    for (size_t i = 0; i < materials.size(); ++i)
    {
        const MaterialCost& cost = materials[i];
        const Element price = where[Format("price_badge_currency_{0}", i + 1)];
        const int owned = GetProfile()->materials.Get(cost.material);
        price["badge_currency_value"].SetText(Format("{0}/{1}", owned, cost.amount));
        price["badge_currency_icon"].SetTexture(Format("icon_material_{0}.tex", cost.material + 1),
                                                "art/textures/velloui/atlas_hero.atlas");
        // Green means there's enough of this material: 3 owned of 5 reads "3/5" in white, 5 of 5
        // in green.
        price.FireTrigger(owned < cost.amount ? "set_white" : "set_green");
    }
    where.FireTrigger(Format("layout_{0}", materials.size()));
}
}
