/*
 * Keeps the player's standing in timed events and in the daily login calendar. An event's state is
 * an entry in own.seasons that belongs to one start of the event: readers go through FindSeason,
 * which hides an entry once a repeating event has come round again, and writers go through
 * MakeSeason, which puts a fresh entry in its place. GetEventPoints works the points out from
 * tokens and claimed missions, and the level they give decides which rewards count as reached. The
 * event setters leave saving to their caller, while TouchCurrentEvent, AdvanceLoginDay and
 * ClaimLoginReward request it themselves.
 */
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"

// Seasons, and the calendar.

namespace Tavrel
{
namespace
{
constexpr int64_t Day = 86400; // seconds
constexpr int TokensPerDay = 15;
constexpr int MiniEventMissions = 3;

// The event has come again since. A clock that was set back brings nothing back.
bool IsOver(const SeasonProgress& season, int64_t now)
{
    // Strictly less, so an entry made in the running period stays valid. With repeatDays at 0 an
    // entry is kept for good.
    return season.event->repeatDays > 0 && season.startTime < season.event->GetPeriod(now).start;
}

int GetAllTokens(const DefEvent& event) { return TokensPerDay * event.numDaysCurrency; }
}

const SeasonProgress* PlayerProfile::FindSeason(const DefEvent* event) const
{
    // A null event matches nothing, not even an entry with an empty reference, so IsOver has an
    // event to read whenever it is called.
    for (const SeasonProgress& season : own.seasons)
        if (event && season.event == event)
            return IsOver(season, Now()) ? nullptr : &season;
    return nullptr;
}

// The pointer holds only until own.seasons changes next, since adding or erasing entries can move
// them.
SeasonProgress* PlayerProfile::MakeSeason(const DefEvent* event)
{
    if (!event)
        return nullptr;
    if (const SeasonProgress* season = FindSeason(event))
        return const_cast<SeasonProgress*>(season);
    // FindSeason stops at the first entry of an event, so an outdated one left here would hide the
    // new one for ever.
    std::erase_if(own.seasons, [event](const SeasonProgress& season) { return season.event == event; });
    SeasonProgress& season = own.seasons.emplace_back();
    season.event = event;
    // The start of the period and not the present time, because IsOver compares it with later
    // period starts.
    season.startTime = event->GetPeriod(Now()).start;
    return &season;
}

// The first enabled event in the order of the definitions wins. The supply is written only when an
// event is returned; otherwise the caller's values stay.
const DefEvent* PlayerProfile::GetCurrentEvent(EventSupply* supply) const
{
    if (!IsSectionUnlocked(GameSection::Factory) || !isOnboardingFinished)
        return nullptr;
    for (const DefEvent& event : GetDefs<DefEvent>())
    {
        const DefEvent::Period period = event.GetPeriod(Now());
        if (!event.isEnabled || !period.Contains(Now()))
            continue;
        if (supply)
        {
            // Days count from 1. With 10 token days, all is 150; two and a half days in, day is 3
            // and allowed is 45. A player who holds 30 can get 15 more, and the next 15 come in
            // 43200 seconds. Once allowed reaches all, nothing more will come and the wait is -1.
            const int64_t day = (Now() - period.start) / Day + 1;
            const int all = GetAllTokens(event);
            const int allowed = int(std::min<int64_t>(TokensPerDay * day, all));
            // SetEventCurrency caps at the total of the whole event, not at today's share, so the
            // player can hold more than allowed.
            supply->available = std::max(allowed - GetEventCurrency(&event), 0);
            supply->secondsUntilMore = allowed < all ? period.start + day * Day - Now() : -1;
        }
        return &event;
    }
    return nullptr;
}

const DefEvent* PlayerProfile::GetUpcomingEvent(int64_t* secondsUntilStart) const
{
    // Takes the first match in the order of the definitions, which need not be the one that starts
    // soonest. Unlike GetCurrentEvent, it doesn't ask for the Factory section.
    if (isOnboardingFinished)
        for (const DefEvent& event : GetDefs<DefEvent>())
            if (const int64_t seconds = event.GetPeriod(Now()).start - Now();
                event.isEnabled && seconds > 0 && seconds <= 7 * Day)
            {
                if (secondsUntilStart)
                    *secondsUntilStart = seconds;
                return &event;
            }
    return nullptr;
}

int PlayerProfile::GetEventDay(const DefEvent* event) const
{
    if (!event)
        return 0;
    if (event->type == DefEvent::Type::MiniEvent)
        return MiniEventMissions;
    constexpr int64_t Last = std::tuple_size_v<decltype(SeasonProgress::missions)>;
    // The count goes up every 43200 seconds and stops at the number of mission places: 30 hours
    // after the start, 108000 / 43200 + 1 gives 3. Before the start it is 0.
    const int64_t start = event->GetPeriod(Now()).start;
    return Now() < start ? 0 : int(std::min((Now() - start) / (Day / 2) + 1, Last));
}

int PlayerProfile::GetEventCurrency(const DefEvent* event) const
{
    const SeasonProgress* season = FindSeason(event);
    // The cap is applied on reading too, so a stored amount above the event's total counts as the
    // total.
    return season ? std::min(season->currency, GetAllTokens(*event)) : 0;
}

void PlayerProfile::SetEventCurrency(const DefEvent* event, int amount)
{
    if (SeasonProgress* season = MakeSeason(event))
        season->currency = std::clamp(amount, 0, std::max(GetAllTokens(*event), 0));
}

int PlayerProfile::GetEventXpBar(const DefEvent* event) const
{
    const SeasonProgress* season = FindSeason(event);
    return season ? std::clamp(season->shownPoints, 0, SeasonProgress::MaxPoints) : 0;
}

void PlayerProfile::SetEventXpBar(const DefEvent* event, int points)
{
    if (SeasonProgress* season = MakeSeason(event))
        season->shownPoints = std::clamp(points, 0, SeasonProgress::MaxPoints);
}

int PlayerProfile::GetEventPoints(const DefEvent* event, int& points) const
{
    constexpr int PointsOfTokens = 4500;
    constexpr int PointsOfMission = 525;
    const int tokens = event ? GetAllTokens(*event) : 0;
    // Multiplied before dividing, or the integer division would lose nearly everything: 75 of 150
    // tokens give 75 * 4500 / 150 = 2250, and two claimed missions add 1050, so points is 3300. An
    // event without tokens skips the division by zero.
    points = (tokens > 0 ? GetEventCurrency(event) * PointsOfTokens / tokens : 0) +
             PointsOfMission * CountEventMissions(event, SeasonMissionProgress::State::Claimed);
    return GetMetaTables()->GetEventLevel(points);
}

bool PlayerProfile::IsEventStartDialogueShown(const DefEvent* event) const
{
    const SeasonProgress* season = FindSeason(event);
    return season && season->isStartDialogueShown;
}

void PlayerProfile::SetEventStartDialogueShown(const DefEvent* event, bool isShown)
{
    if (SeasonProgress* season = MakeSeason(event))
        season->isStartDialogueShown = isShown;
}

bool PlayerProfile::IsEventRewardClaimed(const DefEvent* event, int index) const
{
    const SeasonProgress* season = FindSeason(event);
    // A negative index becomes a huge size_t and fails the same range check as one that is too
    // large.
    return season && size_t(index) < season->rewards.size() && season->rewards[size_t(index)].isClaimed;
}

void PlayerProfile::SetEventRewardClaimed(const DefEvent* event, int index, bool isClaimed)
{
    if (SeasonProgress* season = MakeSeason(event); season && size_t(index) < season->rewards.size())
        season->rewards[size_t(index)].isClaimed = isClaimed;
}

bool PlayerProfile::HasUnclaimedEventReward(const DefEvent* event) const
{
    int points = 0;
    // At level n, the rewards 0 to n - 1 count as reached.
    const int steps = GetEventPoints(event, points);
    for (int i = 0; i < steps; ++i)
        if (!IsEventRewardClaimed(event, i))
            return true;
    return false;
}

int PlayerProfile::CountEventRewardsClaimed(const DefEvent* event) const
{
    const SeasonProgress* season = FindSeason(event);
    return season ? int(std::count_if(season->rewards.begin(), season->rewards.end(),
                                      [](const SeasonProgress::Reward& reward) { return reward.isClaimed; }))
                  : 0;
}

SeasonMissionProgress PlayerProfile::GetEventMission(const DefEvent* event, int index) const
{
    const SeasonProgress* season = FindSeason(event);
    return season && size_t(index) < season->missions.size() ? season->missions[size_t(index)]
                                                             : SeasonMissionProgress();
}

void PlayerProfile::SetEventMission(const DefEvent* event, int index, const SeasonMissionProgress& mission)
{
    if (SeasonProgress* season = MakeSeason(event); season && size_t(index) < season->missions.size())
        season->missions[size_t(index)] = mission;
}

void PlayerProfile::AddEventMissionProgress(const DefEvent* event, int index, int amount, int target)
{
    // Works on a copy, so the change counts only once SetEventMission has written it back.
    // Progress isn't cut to the target: 8 plus 5 with a target of 10 is stored as 13.
    SeasonMissionProgress mission = GetEventMission(event, index);
    if (mission.state != SeasonMissionProgress::State::Uncompleted)
        return;
    mission.progress += amount;
    if (mission.progress >= target)
    {
        mission.state = SeasonMissionProgress::State::Completed;
        mission.isNotificationPending = true;
    }
    SetEventMission(event, index, mission);
}

void PlayerProfile::ClaimEventMission(const DefEvent* event, int index)
{
    SeasonMissionProgress mission = GetEventMission(event, index);
    // Only a completed mission can be claimed, so a second claim changes nothing. From here on the
    // mission counts in GetEventPoints.
    if (mission.state != SeasonMissionProgress::State::Completed)
        return;
    mission.state = SeasonMissionProgress::State::Claimed;
    SetEventMission(event, index, mission);
}

int PlayerProfile::CountEventMissions(const DefEvent* event, SeasonMissionProgress::State state) const
{
    const SeasonProgress* season = FindSeason(event);
    return season ? int(std::count_if(season->missions.begin(), season->missions.end(),
                                      [state](const SeasonMissionProgress& mission) { return mission.state == state; }))
                  : 0;
}

int64_t PlayerProfile::GetEventLastInteraction(const DefEvent* event) const
{
    const SeasonProgress* season = FindSeason(event);
    return season ? season->lastInteraction : 0;
}

void PlayerProfile::SetEventLastInteraction(const DefEvent* event, int64_t time)
{
    if (SeasonProgress* season = MakeSeason(event))
        season->lastInteraction = time;
}

bool PlayerProfile::IsCurrentEventIdle() const
{
    const DefEvent* event = GetCurrentEvent();
    // Without an entry the last interaction is 0, so an event that the player hasn't touched is
    // measured from time 0.
    return event && Now() - GetEventLastInteraction(event) > 2 * Day;
}

void PlayerProfile::TouchCurrentEvent()
{
    const DefEvent* event = GetCurrentEvent();
    if (!event)
        return;
    // The larger time is kept, so a clock that was set back doesn't move the last interaction
    // back.
    SetEventLastInteraction(event, std::max(GetEventLastInteraction(event), Now()));
    RequestSave();
}

bool PlayerProfile::AdvanceLoginDay()
{
    DailyLogin& login = own.dailyLogin;
    // With a last check ahead of the clock, the next test would hold the calendar until the clock
    // had caught up.
    ForgetFuture(login.lastCheckTime);
    // Compares day numbers and not elapsed time: checks at second 86399 and at 86400 fall on two
    // days.
    if (login.lastCheckTime / Day >= Now() / Day)
        return false;
    // An unclaimed reward keeps its place, so a player who stays away or forgets to claim skips no
    // reward.
    if (login.isRewardClaimed)
    {
        // With 28 rewards, day 27 is the last: 27 + 1 >= 28 adds a completed month, and the day
        // goes back to 0 below.
        const bool isMonthOver = size_t(login.day) + 1 >= GetMetaTables()->dailyLoginRewards.size();
        login.completedMonths += isMonthOver;
        ++login.day;
        if (isMonthOver || login.lastCheckTime == 0)
        {
            login.day = 0;
            login.specialRewards.clear();
        }
    }
    own.dailyStickies = 0;
    login.lastCheckTime = Now();
    login.isRewardClaimed = false;
    login.timesUntilClaimed = 1;
    RequestSave();
    return true;
}

void PlayerProfile::ClaimLoginReward()
{
    // The calendar doesn't move yet; AdvanceLoginDay goes on to the next reward when it finds a
    // new day.
    own.dailyLogin.isRewardClaimed = true;
    RequestSave();
}

void PlayerProfile::AddSpecialReward(const AsciiString& id, RewardType type)
{
    // The list lasts until AdvanceLoginDay starts the calendar over. Adding doesn't check for
    // duplicates; HasSpecialReward can be asked first.
    own.dailyLogin.specialRewards.push_back({id, type, true});
}

bool PlayerProfile::HasSpecialReward(const AsciiString& id, RewardType type) const
{
    const std::vector<SpecialReward>& rewards = own.dailyLogin.specialRewards;
    return std::any_of(rewards.begin(), rewards.end(),
                       [&](const SpecialReward& reward) { return reward.id == id && reward.type == type; });
}

void PlayerProfile::SetDayCounters(int day, int autoIncrement)
{
    own.day = day;
    own.autoIncrementDay = autoIncrement;
}
}
