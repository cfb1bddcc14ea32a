#pragma once

#include "game/defs/Reward.h"
#include "game/profile/parts/Materials.h"

namespace Tavrel
{
// A skin or the like that came from the calendar
struct SpecialReward
{
    void Bind(JsonSerializer& json);

    AsciiString id;
    RewardType type = RewardType::SkinHero;
    bool isFromDailyLogin = true;
};

struct DailyLogin
{
    void Bind(JsonSerializer& json);

    int day = 0;
    int completedMonths = 0;
    int64_t lastCheckTime = 0;
    bool isRewardClaimed = false;
    int timesUntilClaimed = 1;
    std::vector<SpecialReward> specialRewards;
};

// The login calendar, with a reward for each day the player comes back. Also knows about the anniversary gift.
class LoginCalendar
{
public:
    LoginCalendar(ProfileContext& profile, Materials& materials) : profile(profile), materials(materials) {}
    void ListFields(ProfileFields<LoginCalendar>& fields);

    const DailyLogin& GetLogin() const { return login; }
    bool AdvanceDay(); // true on the first call of a day; saves
    void ClaimReward();
    void CountRewardShown() { ++login.timesUntilClaimed; }
    void AddSpecialReward(const AsciiString& id, RewardType type) { login.specialRewards.push_back({id, type, true}); }
    bool HasSpecialReward(const AsciiString& id, RewardType type) const;

    bool isAnniversaryGiftGiven = false;

private:
    Neighbour<ProfileContext> profile;
    Neighbour<Materials> materials;
    DailyLogin login;
};
}
