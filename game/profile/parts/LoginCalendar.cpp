/*
 * Moves the player through a calendar of daily rewards whose length is the size of the reward
 * table. AdvanceDay opens a new day and ClaimReward marks its reward as taken. Merging takes over
 * the whole record of the copy that is further along, so its fields stay consistent.
 */
#include "game/profile/parts/LoginCalendar.h"

#include "engine/core/Duration.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
namespace
{

int GetDaysOfMonth() { return int(GetMetaTables()->dailyLoginRewards.size()); }

constexpr auto FurtherLogin = [](DailyLogin& own, const DailyLogin& other, const MergeTerms&)
{
    // Total days passed, so that months and days compare: in a table of 28 rewards, two months and
    // day 3 give 59.
    const auto getProgress = [](const DailyLogin& login)
    { return login.day + int64_t(login.completedMonths) * GetDaysOfMonth(); };
    const int64_t lead = getProgress(other) - getProgress(own);
    // On equal progress a claimed reward beats an unclaimed one, so merging doesn't offer it
    // again.
    if (lead > 0 || (lead == 0 && other.isRewardClaimed && !own.isRewardClaimed))
        own = other;
};
}

void SpecialReward::Bind(JsonSerializer& json)
{
    json.Field("id", id);
    json.Field("type", type);
    json.Field("unlocked_by_daily_login", isFromDailyLogin);
}

void DailyLogin::Bind(JsonSerializer& json)
{
    json.Field("current_login_day", day);
    json.Field("completed_months", completedMonths);
    json.Field("last_check_time", lastCheckTime);
    json.Field("reward_claimed", isRewardClaimed);
    json.Field("times_until_claimed", timesUntilClaimed);
    json.List("special_rewards_info", specialRewards);
}

void LoginCalendar::ListFields(ProfileFields<LoginCalendar>& fields)
{
    fields.Add("daily_login", &LoginCalendar::login, FurtherLogin);
    fields.Add("anniversary_gift_given", &LoginCalendar::isAnniversaryGiftGiven, Merge::LargerOfLongerPlayed);
    if (!fields.IsReading())
        return;
    // Beyond the calendar's last day there is no reward to claim, so the player would be stuck.
    login.day = std::clamp(login.day, 0, std::max(GetDaysOfMonth() - 1, 0));
    login.completedMonths = std::clamp(login.completedMonths, 0, 1'000'000);
}

bool LoginCalendar::AdvanceDay()
{
    profile->ForgetSteadyFuture(login.lastCheckTime);
    // Day numbers are compared, not 24 hours elapsed: a check just before the day boundary and one
    // just after it count as two days.
    if (login.lastCheckTime / SecondsPerDay >= profile->SteadyNow() / SecondsPerDay)
        return false;
    // An unclaimed reward keeps its day, so staying away skips nothing.
    if (login.isRewardClaimed)
    {
        // With 28 rewards, index 27 is the last: 27 + 1 >= 28 adds a month, goes back to day 0 and
        // clears the special rewards.
        const bool isMonthOver = login.day + 1 >= GetDaysOfMonth();
        login.completedMonths += isMonthOver;
        ++login.day;
        if (isMonthOver || login.lastCheckTime == 0)
        {
            login.day = 0;
            login.specialRewards.clear();
        }
    }
    materials->BeginDay();
    // Set only now, since the checks above need the previous time.
    login.lastCheckTime = profile->SteadyNow();
    login.isRewardClaimed = false;
    login.timesUntilClaimed = 1;
    profile->RequestSave();
    return true;
}

void LoginCalendar::ClaimReward()
{
    login.isRewardClaimed = true;
    profile->RequestSave();
}

bool LoginCalendar::HasSpecialReward(const AsciiString& id, RewardType type) const
{
    return std::any_of(login.specialRewards.begin(), login.specialRewards.end(),
                       [&](const SpecialReward& reward) { return reward.id == id && reward.type == type; });
}
}
