#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/WornJetpack.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/base/ScreenBase.h"
#include "game/screens/gear/BadgeUpgrade.h"

#include <ctime>

namespace Tavrel
{
// Who has given himself no name yet goes by his hero's.
AsciiString ScreenBase::GetPlayerName(const PlayerProfile& profile)
{
    const DefHeroSkin* hero = profile.wardrobe.ResolveHeroSkin();
    return profile.identity.isNameFirstEdit && hero ? GetGameText(hero->name) : profile.identity.name;
}

// Whose game lies in a slot, how far he has come, and when he played
void ScreenBase::FillSaveSlotSummary(const AsciiString& element, const PlayerProfile& profile, int slot)
{
    const auto in = [&element](const char* name) { return JoinElementPath(element, name); };
    SetTextByKey(in("slot_name"), "SLOT_N", slot + 1);
    SetText(in("user_name"), GetPlayerName(profile));
    if (const DefAvatar* avatar = profile.identity.GetAvatar())
        SetTexture(in("avatar_icon"), avatar->icon.texture, avatar->icon.atlas);
    SetText(in("bar_xp_value"), Format("{0}", profile.experience.GetLevel()));
    if (const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.story.labIndex))
    {
        SetTextByKey(in("text_stage"), lab->name);
        SetTextByKey(in("text_sector"), "ACT_N", lab->actNumber);
    }

    const std::time_t saved = profile.GetSaveTime();
    std::tm time{};
    localtime_r(&saved, &time);
    const auto digits = [](int number) { return Format(number < 10 ? "0{0}" : "{0}", number); };
    SetText(in("text_time"), Format("{0}:{1}", digits(time.tm_hour), digits(time.tm_min)));
    SetText(in("text_date"), Format("{0} {1} {2}", digits(time.tm_mday),
                                    GetGameText(Format("MONTH_{0}", time.tm_mon + 1)), time.tm_year + 1900));
    SetTextByKey(in("text_time_game"), "TIME_PLAYED", FormatDuration(int64_t(profile.GetTotalTimePlayed())));
}

// A star for each of the first levels; later the last star has the number.
void ScreenBase::ShowPrestige(const PlayerProfile& profile, const AsciiString& element)
{
    constexpr int LastStar = 5;
    const auto in = [&element](const char* name) { return JoinElementPath(element, name); };
    const int prestige = profile.story.GetPrestige();
    const bool hasNumber = prestige >= LastStar;
    FireTrigger(in(prestige > 0 ? "set_show_prestige" : "set_hide_prestige"));
    FireTrigger(in(hasNumber ? "set_show_text" : "set_hide_text"));
    const Picture& icon = GameProperties::Get().prestigeIcons[size_t(std::clamp(prestige, 1, LastStar) - 1)];
    if (!icon.texture.IsEmpty())
        SetTexture(in("ic_prestige"), icon.texture, icon.atlas);
    if (hasNumber)
        SetText(in("value_prestige"), Format("{0}", prestige));
}

void ScreenBase::ShowXpReward(const PlayerProfile& profile, int level)
{
    const auto& levels = GetMetaTables()->xpLevels;
    const bool hasNext = level < int(levels.size());
    FireTrigger(hasNext ? "show_reward" : "hide_reward");
    if (!hasNext)
        return FireTrigger("show_final");

    const auto& [normal, forPrestige] = levels[size_t(level)].rewards;
    const bool isPrestige = profile.story.GetPrestige() > 0 && forPrestige.type != RewardType::None;
    const Reward& reward = isPrestige ? forPrestige : normal;
    const RewardLook look = DescribeReward(reward);
    SetTexture("icon_xp_reward", look.icon.texture, look.icon.atlas);
    SetText("value_xp_reward", reward.type == RewardType::BadgeSlot ? AsciiString("+1")
                               : reward.amount > 0                  ? Format("x{0}", reward.amount)
                                                                    : AsciiString());
}

// He carries his jetpack: it is a part of his skeleton that the skin names.
void ScreenBase::ShowHero(const AsciiString& element, const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    const PlayerProfile& profile = *GetProfile();
    heroSkin = profile.wardrobe.ResolveHeroSkin(heroSkin);
    if (!jetpackSkin)
        jetpackSkin = profile.wardrobe.GetJetpackSkin();
    if (!heroSkin || !heroSkin->sprite)
        return;
    AsciiString worn = heroSkin->sprite->skin;
    if (const DefSprite* jetpack = GetWornJetpack(jetpackSkin); jetpack && jetpackSkin->showsBar)
        worn = worn.IsEmpty() ? jetpack->skin : worn + "+" + jetpack->skin.View();
    SetSkeleton(element, heroSkin->sprite->filename, heroSkin->sprite->filenameSkel);
    SetSkeletonSkin(element, worn);
}

void ScreenBase::ShowEventBackground()
{
    const DefEvent* event = GetProfile()->seasons.GetCurrent();
    SetTexture("bg_main_menu", event ? event->mainMenuBack.texture : AsciiString(),
               event ? event->mainMenuBack.atlas : AsciiString());
}

// Elements below "price_badge_currency_1" to "_3"; the layout shows as many as there are.
void ScreenBase::ShowBadgePrice(const AsciiString& element, const BadgeUpgrade& upgrade)
{
    for (size_t i = 0; i < upgrade.materials.size(); ++i)
    {
        const MaterialCost& cost = upgrade.materials[i];
        const AsciiString price = JoinElementPath(element, Format("price_badge_currency_{0}", i + 1));
        const int owned = GetProfile()->materials.Get(cost.material);
        SetText(JoinElementPath(price, "badge_currency_value"), Format("{0}/{1}", owned, cost.amount));
        SetTexture(JoinElementPath(price, "badge_currency_icon"), Format("icon_material_{0}.tex", cost.material + 1),
                   "art/textures/velloui/atlas_hero.atlas");
        FireTrigger(JoinElementPath(price, owned < cost.amount ? "set_white" : "set_green"));
    }
    FireTrigger(JoinElementPath(element, Format("layout_{0}", upgrade.materials.size())));
}
}
