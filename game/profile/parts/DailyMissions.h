#pragma once

#include "game/defs/DefMission.h"
#include "game/defs/RandomBag.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
struct MissionSlot
{
    enum class State
    {
        InProgress,
        Completed,
        Claimed,
        Unknown
    };
    void Bind(JsonSerializer& json);

    DefRef<DefMission> mission;
    int progress = 0;
    int shownProgress = 0; // what the player last saw
    State state = State::InProgress;
    int runsToComplete = 0;
    int runsClaimForgotten = 0;
    bool hasChanged = false; // since the menus last showed it
};
template <>
inline constexpr auto NamesOf<MissionSlot::State> = MakeNames("in_progress", "completed", "claimed");

// The missions of the day: an easy one, a medium one and a hard one. MissionsService keeps them moving.
class DailyMissions
{
public:
    DailyMissions() { FillBag(); }
    void ListFields(ProfileFields<DailyMissions>& fields);
    void BeginPrestige();

    std::array<MissionSlot, 3> slots; // by DefMission::Difficulty
    std::array<int, 3> claims{};
    int64_t refreshTime = 0;
    int day = 0;
    bool hasNewToCheck = false;
    int totalCompleted = 0;
    RandomBag<const DefMission*> bag; // the next ones come from here
    SavedBag savedBag;                // the bag's saved state

private:
    void FillBag();
};
}
