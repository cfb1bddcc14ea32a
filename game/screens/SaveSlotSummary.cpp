/*
 * Fills the card that sums up one saved game, and decides which name a player goes by. All is read
 * from the profile handed in. The element is the root of the card: each text and picture is
 * addressed by a path below it, so one method serves every card with the same inner names.
 */
#include "game/app/PlayerProfile.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/screens/NumberFormat.h"
#include "game/screens/ScreenBase.h"

#include <ctime>

namespace Tavrel
{
// Who has given himself no name yet goes by his hero's.
AsciiString ScreenBase::GetPlayerName(const PlayerProfile& profile)
{
    const DefHeroSkin* hero = profile.ResolveHeroSkin();
    return profile.facts.isUserNameFirstEdit && hero ? GetGameText(hero->name) : profile.facts.userName;
}

// Whose game lies in a slot, how far he has come, and when he played
void ScreenBase::FillSaveSlotSummary(const AsciiString& element, const PlayerProfile& profile, int slot)
{
    const auto in = [&element](const char* name) { return JoinElementPath(element, name); };
    // Slots count from 0 in code and from 1 on screen.
    SetTextByKey(in("slot_name"), "SLOT_N", slot + 1);
    SetText(in("user_name"), GetPlayerName(profile));
    if (const DefAvatar* avatar = profile.GetUserAvatar())
        SetTexture(in("avatar_icon"), avatar->icon.texture, avatar->icon.atlas);
    SetText(in("bar_xp_value"), Format("{0}", profile.GetXpLevel()));
    if (const DefLab* lab = GetDefs<DefLab>().GetStoryLab(profile.facts.storyLabIndex))
    {
        SetTextByKey(in("text_stage"), lab->name);
        SetTextByKey(in("text_sector"), "ACT_N", lab->actNumber);
    }

    const std::time_t saved = profile.GetSaveTime();
    std::tm time{};
    // Gives the hour and day in the device's own time zone.
    localtime_r(&saved, &time);
    // Pads to two digits: 7 becomes 07, 12 stays 12.
    const auto digits = [](int number) { return Format(number < 10 ? "0{0}" : "{0}", number); };
    SetText(in("text_time"), Format("{0}:{1}", digits(time.tm_hour), digits(time.tm_min)));
    // tm_mon counts from 0 and tm_year from 1900, so month 0 reads MONTH_1 and year 100 reads
    // 2000.
    SetText(in("text_date"), Format("{0} {1} {2}", digits(time.tm_mday),
                                    GetGameText(Format("MONTH_{0}", time.tm_mon + 1)), time.tm_year + 1900));
    SetTextByKey(in("text_time_game"), "TIME_PLAYED", FormatDuration(int64_t(profile.GetTotalTimePlayed())));
}
}
