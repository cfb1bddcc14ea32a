/*
 * Tracks the player's progress per event: tokens, missions and claimed rewards. Getters read
 * through Get, which falls back to an empty progress, while setters go through Make, which creates
 * an entry or replaces one from an earlier run of the event. Points aren't stored but counted from
 * tokens and claimed missions, and the level and the rewards reached follow from them. Only
 * TouchCurrent and TakeForgottenRewards request a save; after other changes that is up to the
 * caller. Loading drops entries without an event and Make adds none, so the code follows the event
 * reference without checking it.
 */
#include "game/profile/parts/Seasons.h"

#include "engine/core/Duration.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
namespace
{
constexpr int TokensPerDay = 15;
// GetDay opens this many missions at once for a mini event, and TakeForgottenRewards wants as many
// finished before it gives the bonus.
constexpr size_t MiniEventMissions = 3;

// The event has started again since then. Turning the clock back doesn't bring the old one back.
bool IsOver(const SeasonProgress& season, int64_t now)
{
    // Progress that began on day 0 is over once the current period starts on day 30. An event that
    // doesn't repeat is never over in this sense, even after its end.
    return season.event->repeatDays > 0 && season.startTime < season.event->GetPeriod(now).start;
}

int GetAllTokens(const DefEvent& event) { return TokensPerDay * event.numDaysCurrency; }

constexpr auto FurtherState =
    [](SeasonMissionProgress::State& own, SeasonMissionProgress::State other, const MergeTerms&)
{
    using State = SeasonMissionProgress::State;
    // The enumeration isn't in order of progress, as Completed comes before Uncompleted, so its
    // values can't be compared directly.
    const auto getRank = [](State state) { return state == State::Claimed ? 2 : state == State::Completed ? 1 : 0; };
    if (getRank(other) > getRank(own))
        own = other;
};

// When only one copy has seen the event start again, that copy wins.
constexpr auto LatestSeason = [](SeasonProgress& own, const SeasonProgress& other, const MergeTerms& terms)
{
    // Fields are merged one by one only within the same run. Otherwise the larger token count of
    // an old run would end up in the new one. If our own run is the later one, nothing changes.
    if (own.event->repeatDays <= 0 || other.startTime == own.startTime)
        MergeFields(own, other, terms);
    else if (other.startTime > own.startTime)
        own = other;
};
}

void SeasonMissionProgress::ListFields(ProfileFields<SeasonMissionProgress>& fields)
{
    fields.Add("progress_current", &SeasonMissionProgress::progress, Merge::Larger);
    fields.Add("progress_since_last_notification", &SeasonMissionProgress::progressSinceNotification, Merge::Larger);
    fields.Add("state", &SeasonMissionProgress::state, FurtherState);
    fields.Add("notification_pending", &SeasonMissionProgress::isNotificationPending, Merge::Larger);
}

void SeasonProgress::Reward::ListFields(ProfileFields<Reward>& fields)
{
    // Has to come before Add, which puts the saved value in its place. While writing or merging,
    // IsReading is false and the flag keeps its value.
    isClaimed |= fields.IsReading(); // better no reward than the same one twice
    fields.Add("claimed", &Reward::isClaimed, Merge::Larger);
}

void SeasonProgress::ListFields(ProfileFields<SeasonProgress>& fields)
{
    fields.Add("event", &SeasonProgress::event, Merge::Local);
    // For a repeating event, LatestSeason has made sure that both start times are equal before it
    // merges the fields.
    fields.Add("start_time", &SeasonProgress::startTime, Merge::Local);
    fields.Add("currency_amount", &SeasonProgress::currency, Merge::Larger);
    fields.Add("last_total_xp_bar", &SeasonProgress::shownPoints, Merge::Larger);
    fields.Add("start_dialogue_shown", &SeasonProgress::isStartDialogueShown, Merge::Larger);
    fields.Add("last_interaction", &SeasonProgress::lastInteraction, Merge::Larger);
    fields.Add("rewards_claimed", &SeasonProgress::rewards, Merge::ByField);
    fields.Add("missions", &SeasonProgress::missions, Merge::ByField);
}

void Seasons::ListFields(ProfileFields<Seasons>& fields)
{
    fields.Add("season_events", &Seasons::seasons, Merge::UnitedBy(&SeasonProgress::event, LatestSeason));
    if (!fields.IsReading())
        return;
    // Must come before the loop, which uses the event of each entry. An entry without a start time
    // is then taken to belong to the current period, so its progress isn't discarded as over.
    ForgetMissing(seasons, &SeasonProgress::event);
    for (SeasonProgress& season : seasons)
        if (season.startTime == 0) // not every save has it
            season.startTime = season.event->GetPeriod(profile->Now()).start;
}

const SeasonProgress* Seasons::Find(const DefEvent* event) const
{
    // An entry that is over is hidden, not removed: it stays in the list for TakeForgottenRewards
    // until Make replaces it.
    for (const SeasonProgress& season : seasons)
        if (event && season.event == event)
            return IsOver(season, profile->Now()) ? nullptr : &season;
    return nullptr;
}

const SeasonProgress& Seasons::Get(const DefEvent* event) const
{
    // This one has no event, which is why CountPoints checks for that.
    static const SeasonProgress none;
    const SeasonProgress* season = Find(event);
    return season ? *season : none;
}

SeasonProgress* Seasons::Make(const DefEvent* event)
{
    if (!event)
        return nullptr;
    // Casting away const is fine here, since the entry belongs to this object, which isn't const
    // in this method.
    if (const SeasonProgress* season = Find(event))
        return const_cast<SeasonProgress*>(season);
    // Reached when there is no entry or only one that is over. Removing the old one keeps a single
    // entry per event, but rewards that TakeForgottenRewards hasn't taken from it yet are gone
    // too. The returned pointer is good only until the list changes.
    std::erase_if(seasons, [event](const SeasonProgress& season) { return season.event == event; });
    SeasonProgress& season = seasons.emplace_back();
    season.event = event;
    season.startTime = event->GetPeriod(profile->Now()).start;
    return &season;
}

const DefEvent* Seasons::GetCurrent(Supply* supply) const
{
    // On this and any other way to a null result, supply isn't written, so the caller's values
    // stay.
    if (!GetDefs<DefEvent>().isEnabled || !sections->IsUnlocked(GameSection::Factory) || !profile->isOnboardingFinished)
        return nullptr;
    for (const DefEvent& event : GetDefs<DefEvent>())
    {
        const DefEvent::Period period = event.GetPeriod(profile->Now());
        if (!event.isEnabled || !period.Contains(profile->Now()))
            continue;
        if (supply)
        {
            // Days count from 1 at the start of the period. With 10 days of tokens, 26 hours in,
            // it is day 2: 30 of 150 tokens are allowed, so a player with 20 can find 10 more, and
            // the next 15 come in 22 hours. When all are allowed, secondsUntilMore is -1.
            const int64_t day = (profile->Now() - period.start) / SecondsPerDay + 1;
            const int all = GetAllTokens(event);
            const int allowed = int(std::min<int64_t>(TokensPerDay * day, all));
            supply->available = std::max(allowed - GetCurrency(&event), 0);
            supply->secondsUntilMore = allowed < all ? period.start + day * SecondsPerDay - profile->Now() : -1;
        }
        return &event;
    }
    return nullptr;
}

const DefEvent* Seasons::GetUpcoming(int64_t* secondsUntilStart) const
{
    // Unlike GetCurrent, this doesn't ask for the Factory section. An event that starts this very
    // second no longer counts as upcoming, and of several the first in the table is returned.
    if (GetDefs<DefEvent>().isEnabled && profile->isOnboardingFinished)
        for (const DefEvent& event : GetDefs<DefEvent>())
            if (const int64_t seconds = event.GetPeriod(profile->Now()).start - profile->Now();
                event.isEnabled && seconds > 0 && seconds <= 7 * SecondsPerDay)
            {
                if (secondsUntilStart)
                    *secondsUntilStart = seconds;
                return &event;
            }
    return nullptr;
}

int Seasons::GetDay(const DefEvent* event) const
{
    if (!event)
        return 0;
    // Mini events have no schedule for their missions, so the time plays no part here.
    if (event->type == DefEvent::Type::MiniEvent)
        return int(MiniEventMissions);
    constexpr int64_t Last = std::tuple_size_v<decltype(SeasonProgress::missions)>;
    const int64_t start = event->GetPeriod(profile->Now()).start;
    // One mission opens at the start and another every 12 hours: after 30 hours, 30 / 12 + 1 gives
    // 3. The limit is the size of the missions array, which CountMissions relies on.
    return profile->Now() < start ? 0 : int(std::min((profile->Now() - start) / (SecondsPerDay / 2) + 1, Last));
}

int Seasons::GetCurrency(const DefEvent* event) const
{
    // The inner max keeps the upper bound from falling below 0, because std::clamp needs ordered
    // bounds.
    return event ? std::clamp(Get(event).currency, 0, std::max(GetAllTokens(*event), 0)) : 0;
}

void Seasons::SetCurrency(const DefEvent* event, int amount)
{
    if (SeasonProgress* season = Make(event))
        season->currency = std::clamp(amount, 0, std::max(GetAllTokens(*event), 0));
}

int Seasons::GetShownPoints(const DefEvent* event) const
{
    return std::clamp(Get(event).shownPoints, 0, SeasonProgress::MaxPoints);
}

void Seasons::SetShownPoints(const DefEvent* event, int points)
{
    if (SeasonProgress* season = Make(event))
        season->shownPoints = std::clamp(points, 0, SeasonProgress::MaxPoints);
}

int Seasons::CountPoints(const SeasonProgress& season)
{
    constexpr int PointsOfTokens = 4500;
    constexpr int PointsOfMission = 525;
    const int tokens = season.event ? GetAllTokens(*season.event) : 0;
    const auto isClaimed = [](const SeasonMissionProgress& mission)
    { return mission.state == SeasonMissionProgress::State::Claimed; };
    // Multiplies before dividing, or the integer division would lose nearly everything: 100 of 150
    // tokens give 100 * 4500 / 150 = 3000 points. All tokens and 20 claimed missions make 4500 +
    // 10500 = 15000, which is MaxPoints. An event without tokens skips the division by zero.
    return (tokens > 0 ? std::clamp(season.currency, 0, tokens) * PointsOfTokens / tokens : 0) +
           PointsOfMission * int(std::count_if(season.missions.begin(), season.missions.end(), isClaimed));
}

int Seasons::GetPoints(const DefEvent* event) const { return CountPoints(Get(event)); }

int Seasons::GetLevel(const DefEvent* event) const { return GetMetaTables()->GetEventLevel(GetPoints(event)); }

bool Seasons::IsStartDialogueShown(const DefEvent* event) const { return Get(event).isStartDialogueShown; }

void Seasons::SetStartDialogueShown(const DefEvent* event, bool isShown)
{
    if (SeasonProgress* season = Make(event))
        season->isStartDialogueShown = isShown;
}

bool Seasons::IsRewardClaimed(const DefEvent* event, int index) const
{
    const SeasonProgress& season = Get(event);
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    return size_t(index) < season.rewards.size() && season.rewards[size_t(index)].isClaimed;
}

void Seasons::SetRewardClaimed(const DefEvent* event, int index, bool isClaimed)
{
    if (SeasonProgress* season = Make(event); season && size_t(index) < season->rewards.size())
        season->rewards[size_t(index)].isClaimed = isClaimed;
}

int Seasons::CountRewardsReached(const SeasonProgress& season)
{
    constexpr int Last = MetaTables::SeasonTiers - 1;
    const int points = CountPoints(season);
    const int level = GetMetaTables()->GetEventLevel(points);
    // Level 3 means that rewards 0 to 2 are reached. The level stops at the last tier, so the
    // final reward is added separately once the points reach the end of that tier.
    return level + (level == Last && points >= GetMetaTables()->GetEventLevelEnd(Last));
}

int Seasons::CountRewardsReached(const DefEvent* event) const { return CountRewardsReached(Get(event)); }

bool Seasons::HasUnclaimedReward(const DefEvent* event) const
{
    const int reached = CountRewardsReached(event);
    for (int i = 0; i < reached; ++i)
        if (!IsRewardClaimed(event, i))
            return true;
    return false;
}

int Seasons::CountRewardsClaimed(const DefEvent* event) const
{
    const SeasonProgress& season = Get(event);
    return int(std::count_if(season.rewards.begin(), season.rewards.end(),
                             [](const SeasonProgress::Reward& reward) { return reward.isClaimed; }));
}

std::vector<std::pair<const DefEvent*, size_t>> Seasons::TakeForgottenRewards()
{
    using State = SeasonMissionProgress::State;
    std::vector<std::pair<const DefEvent*, size_t>> forgotten;
    for (SeasonProgress& season : seasons)
    {
        const DefEvent& event = *season.event;
        // Measured from the saved start, not the current period, so a run that has since been
        // followed by another one is still handled. This also goes through the list directly,
        // because Find would hide such a run.
        if (profile->Now() < season.startTime + event.endTime - event.startTime)
            continue;
        const bool isMini = event.type == DefEvent::Type::MiniEvent;
        const auto take = [&](size_t reward)
        {
            // Marks the reward and tells whether it was marked before, so a second call doesn't
            // hand it out again.
            if (!std::exchange(season.rewards[reward].isClaimed, true))
                forgotten.emplace_back(&event, reward);
        };
        size_t finished = 0;
        for (size_t i = 0; i < season.missions.size(); ++i)
        {
            // Counts claimed missions as well as completed ones, for the mini event bonus below.
            finished += season.missions[i].state != State::Uncompleted;
            if (season.missions[i].state != State::Completed)
                continue;
            // Has to happen before CountRewardsReached below, since only claimed missions give
            // points: each one taken here adds 525 and may reach another reward.
            season.missions[i].state = State::Claimed;
            if (isMini && i < MiniEventMissions) // they have a reward each
                forgotten.emplace_back(&event, i);
        }
        if (!isMini)
            for (int i = 0; i < CountRewardsReached(season); ++i)
                take(size_t(i));
        else if (finished >= MiniEventMissions && !event.IsBonusForVisit())
            take(DefEvent::BonusReward);
    }
    if (!forgotten.empty())
        profile->RequestSave();
    return forgotten;
}

SeasonMissionProgress Seasons::GetMission(const DefEvent* event, int index) const
{
    const SeasonProgress& season = Get(event);
    // A copy, so changes to it take effect only through SetMission. An unknown event or index
    // gives an uncompleted mission without progress.
    return size_t(index) < season.missions.size() ? season.missions[size_t(index)] : SeasonMissionProgress();
}

void Seasons::SetMission(const DefEvent* event, int index, const SeasonMissionProgress& mission)
{
    if (SeasonProgress* season = Make(event); season && size_t(index) < season->missions.size())
        season->missions[size_t(index)] = mission;
}

void Seasons::AddMissionProgress(const DefEvent* event, int index, int amount, int target)
{
    SeasonMissionProgress mission = GetMission(event, index);
    if (mission.state != SeasonMissionProgress::State::Uncompleted)
        return;
    // The progress isn't cut off at the target: 8 + 5 with a target of 10 is stored as 13. After
    // that the mission is no longer uncompleted, and further amounts are ignored.
    mission.progress += amount;
    if (mission.progress >= target)
    {
        mission.state = SeasonMissionProgress::State::Completed;
        mission.isNotificationPending = true;
    }
    SetMission(event, index, mission);
}

void Seasons::ClaimMission(const DefEvent* event, int index)
{
    SeasonMissionProgress mission = GetMission(event, index);
    // Only a completed mission can be claimed, so a second call changes nothing. Claiming is what
    // turns the mission into points.
    if (mission.state != SeasonMissionProgress::State::Completed)
        return;
    mission.state = SeasonMissionProgress::State::Claimed;
    SetMission(event, index, mission);
}

// Without those that wait for their time: after the clock was set back, they may already be completed.
int Seasons::CountMissions(const DefEvent* event, SeasonMissionProgress::State state) const
{
    const auto& missions = Get(event).missions;
    // GetDay is at most the size of the array, and 0 for a null event, so the end of the range
    // stays valid.
    return int(std::count_if(missions.begin(), missions.begin() + GetDay(event),
                             [state](const SeasonMissionProgress& mission) { return mission.state == state; }));
}

int64_t Seasons::GetLastInteraction(const DefEvent* event) const { return Get(event).lastInteraction; }

void Seasons::SetLastInteraction(const DefEvent* event, int64_t time)
{
    if (SeasonProgress* season = Make(event))
        season->lastInteraction = time;
}

bool Seasons::IsCurrentIdle() const
{
    const DefEvent* event = GetCurrent();
    // Without any progress the last interaction is 0, so an event the player has never looked at
    // is idle at once.
    return event && profile->Now() - GetLastInteraction(event) > 2 * SecondsPerDay;
}

void Seasons::TouchCurrent()
{
    const DefEvent* event = GetCurrent();
    if (!event)
        return;
    // Keeps the later time if the clock has been set back since.
    SetLastInteraction(event, std::max(GetLastInteraction(event), profile->Now()));
    profile->RequestSave();
}
}
