#pragma once

#include "game/defs/DefEvent.h"
#include "game/profile/parts/GameSections.h"

namespace Tavrel
{
struct SeasonMissionProgress
{
    enum class State
    {
        Completed,
        Uncompleted,
        Claimed
    };
    void ListFields(ProfileFields<SeasonMissionProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    int progress = 0;
    int progressSinceNotification = 0;
    State state = State::Uncompleted;
    bool isNotificationPending = false;
};
template <>
inline constexpr auto NamesOf<SeasonMissionProgress::State> = MakeNames("completed", "uncompleted", "claimed");

struct SeasonProgress
{
    static constexpr int MaxPoints = 15000;

    struct Reward
    {
        void ListFields(ProfileFields<Reward>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        bool isClaimed = false;
    };
    void ListFields(ProfileFields<SeasonProgress>& fields);
    void Bind(JsonSerializer& json) { BindFields(*this, json); }

    DefRef<DefEvent> event;
    int64_t startTime = 0; // start of the event; when the event starts again, the progress is reset
    int currency = 0;
    int shownPoints = 0;
    bool isStartDialogueShown = false;
    int64_t lastInteraction = 0;
    std::array<Reward, 15> rewards;
    std::array<SeasonMissionProgress, 20> missions;
};

// The player's progress in events. Without an event nothing changes, and the result is 0, false or null.
class Seasons
{
public:
    struct Supply
    {
        int available = 0; // tokens that can be found today
        int64_t secondsUntilMore = -1;
    };

    Seasons(ProfileContext& profile, const GameSections& sections) : profile(profile), sections(sections) {}
    void ListFields(ProfileFields<Seasons>& fields);

    const DefEvent* GetCurrent(Supply* supply = nullptr) const;
    const DefEvent* GetUpcoming(int64_t* secondsUntilStart = nullptr) const; // within a week
    bool IsCurrentIdle() const;                                              // the player hasn't looked for two days
    void TouchCurrent();                                                     // saves
    int GetDay(const DefEvent* event) const; // number of open missions; 0 before the start

    int GetCurrency(const DefEvent* event) const;
    void SetCurrency(const DefEvent* event, int amount);
    int GetPoints(const DefEvent* event) const;      // from tokens and claimed missions
    int GetLevel(const DefEvent* event) const;       // from 0 to 14; stays there when the event is complete
    int GetShownPoints(const DefEvent* event) const; // what the screen last showed
    void SetShownPoints(const DefEvent* event, int points);
    bool IsStartDialogueShown(const DefEvent* event) const;
    void SetStartDialogueShown(const DefEvent* event, bool isShown);
    int64_t GetLastInteraction(const DefEvent* event) const;
    void SetLastInteraction(const DefEvent* event, int64_t time);

    bool IsRewardClaimed(const DefEvent* event, int index) const;
    void SetRewardClaimed(const DefEvent* event, int index, bool isClaimed);
    int CountRewardsReached(const DefEvent* event) const; // by the points
    bool HasUnclaimedReward(const DefEvent* event) const;
    int CountRewardsClaimed(const DefEvent* event) const;
    // Rewards of events that have ended, which the player has earned but not claimed. They count as claimed now.
    std::vector<std::pair<const DefEvent*, size_t>> TakeForgottenRewards(); // saves

    SeasonMissionProgress GetMission(const DefEvent* event, int index) const;
    void SetMission(const DefEvent* event, int index, const SeasonMissionProgress& mission);
    void AddMissionProgress(const DefEvent* event, int index, int amount, int target);
    void ClaimMission(const DefEvent* event, int index);
    int CountMissions(const DefEvent* event, SeasonMissionProgress::State state) const;

private:
    const SeasonProgress* Find(const DefEvent* event) const;
    const SeasonProgress& Get(const DefEvent* event) const; // empty without any progress
    SeasonProgress* Make(const DefEvent* event);
    static int CountPoints(const SeasonProgress& season);
    static int CountRewardsReached(const SeasonProgress& season);

    Neighbour<ProfileContext> profile;
    Neighbour<const GameSections> sections;
    std::vector<SeasonProgress> seasons;
};
}
