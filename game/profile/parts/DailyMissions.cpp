/*
 * Saves the mission slots and their counters, and rebuilds the bag that new missions are drawn
 * from. A read has to load the saved bag state before the bag is filled, because filling ends by
 * restoring it.
 */
#include "game/profile/parts/DailyMissions.h"

namespace Tavrel
{
void MissionSlot::Bind(JsonSerializer& json)
{
    json.Field("mission", mission);
    json.Field("progress_current", progress);
    json.Field("state", state);
    json.Field("runs_to_complete", runsToComplete);
    json.Field("runs_claim_forgotten", runsClaimForgotten);
}

void DailyMissions::ListFields(ProfileFields<DailyMissions>& fields)
{
    fields.Add("mission_slots", &DailyMissions::slots, Merge::OfLeader);
    fields.Add("mission_completed_counters", &DailyMissions::claims, Merge::OfLeader, ItemsCalled("counter"));
    fields.Add("missions_refresh_time", &DailyMissions::refreshTime, Merge::OfLeader);
    fields.Add("missions_current_day", &DailyMissions::day, Merge::OfLeader);
    fields.Add("new_missions_to_check", &DailyMissions::hasNewToCheck, Merge::OfLeader);
    fields.Add("total_missions_completed", &DailyMissions::totalCompleted, Merge::OfLeader);
    fields.Add("missions_random_bag", &DailyMissions::savedBag, Merge::Local);
    if (!fields.IsReading())
        return;
    for (MissionSlot& slot : slots)
    {
        if (!slot.mission || slot.state == MissionSlot::State::Unknown)
            slot = {}; // MissionsService will fill it again
        // The shown progress isn't saved. Without this line, a mission loaded at 5 would look as
        // if it had just risen from 0.
        slot.shownProgress = slot.progress;
    }
    FillBag();
}

void DailyMissions::FillBag()
{
    bag.Reset();
    // Each mission goes in under its guid as text, which stays the same between sessions while the
    // pointer doesn't.
    for (const DefMission& mission : GetDefs<DefMission>())
        bag.Add(&mission, mission.GetGuid().ToString(), 1);
    bag.Restore(savedBag);
}

void DailyMissions::BeginPrestige()
{
    // The assignment wipes everything, the saved bag state included, and the constructor fills a
    // new bag. Only this count is carried over.
    const int completed = totalCompleted;
    *this = {};
    totalCompleted = completed;
}
}
