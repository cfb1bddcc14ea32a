/*
 * Plans which three arcade games run side by side, and finds the plan's state at a given time.
 * BuildArcadeSchedule turns arcadeGameModes into a list of snapshots, one for each moment at which
 * a slot changes. GetScheduleTime folds a running time into one pass of that list, and
 * FindSnapshot expects the folded time.
 */
#include "game/defs/DefGameMode.h"
#include "game/defs/MetaTables.h"

#include <deque>
#include <numeric>

namespace Tavrel
{
int ArcadeRewardSetMeta::GetTotal() const { return std::accumulate(values.begin(), values.end(), 0); }

// Three games are on offer. When the time of one is over, it goes to the end of the queue and the next one starts.
void MetaTables::BuildArcadeSchedule()
{
    constexpr int Cycles = 30;
    arcadeSchedule.clear();
    std::deque<int> queue;
    // A game without a positive duration stays out, since it would end the moment it starts and
    // time would stand still.
    for (size_t i = 0; i < arcadeGameModes.size(); ++i)
        if (arcadeGameModes[i].duration > 0)
            queue.push_back(int(i));
    // The schedule stays empty here, and GetScheduleTime then returns its input with an offset of
    // 0.
    if (queue.size() < 3)
        return;

    const int first = queue.front();
    ArcadeSnapshot now;
    uint64_t time = 0;
    for (int cycles = 0; cycles < Cycles;)
    {
        for (ArcadeSnapshot::Slot& slot : now.slots)
        {
            if (slot.mode < 0 || slot.end != time)
                continue;
            queue.push_back(slot.mode);
            // A cycle is one finished run of the first game. The snapshot that follows the
            // thirtieth is still added.
            cycles += slot.mode == first;
            slot.mode = -1;
        }
        for (ArcadeSnapshot::Slot& slot : now.slots)
        {
            if (slot.mode >= 0)
                continue;
            slot = {queue.front(), time, time + uint64_t(arcadeGameModes[size_t(queue.front())].duration)};
            queue.pop_front();
        }
        arcadeSchedule.push_back(now);
        // Time jumps to the earliest end: with ends at 2, 3 and 5 hours, the next snapshot is made
        // at 2.
        time = std::min({now.slots[0].end, now.slots[1].end, now.slots[2].end});
    }

    // The last games end together, so that the whole schedule can begin again.
    auto& last = arcadeSchedule.back().slots;
    const uint64_t end = std::max({last[0].end, last[1].end, last[2].end});
    for (ArcadeSnapshot::Slot& slot : last)
        slot.end = end;
}

MetaTables::ScheduleTime MetaTables::GetScheduleTime(uint64_t seconds) const
{
    const uint64_t length = arcadeSchedule.empty() ? 0 : arcadeSchedule.back().slots[0].end;
    // With a length of 100, second 250 gives 50 within the schedule and 200 as the start of this
    // pass.
    return length == 0 ? ScheduleTime{seconds, 0} : ScheduleTime{seconds % length, seconds - seconds % length};
}

// An end is exclusive, so at the second of a change the newer snapshot is found.
const ArcadeSnapshot* MetaTables::FindSnapshot(uint64_t scheduleTime) const
{
    for (const ArcadeSnapshot& snapshot : arcadeSchedule)
        if (std::all_of(snapshot.slots.begin(), snapshot.slots.end(),
                        [=](const ArcadeSnapshot::Slot& slot)
                        { return slot.start <= scheduleTime && scheduleTime < slot.end; }))
            return &snapshot;
    return nullptr;
}

const ArcadeGameModeMeta* MetaTables::FindArcadeGameMode(const DefGameMode* mode) const
{
    // A null mode matches nothing, not even a row whose own mode is null.
    for (const ArcadeGameModeMeta& row : arcadeGameModes)
        if (mode && row.mode == mode)
            return &row;
    return nullptr;
}

const ArcadeRewardSetMeta* MetaTables::FindRewardSet(const DefGameMode* mode) const
{
    const ArcadeGameModeMeta* row = FindArcadeGameMode(mode);
    return row && row->rewardSet >= 0 ? &arcadeRewardSets[size_t(row->rewardSet)] : nullptr;
}

const ArcadeRewardSetMeta* MetaTables::FindRewardSet(std::string_view name) const
{
    for (const ArcadeRewardSetMeta& set : arcadeRewardSets)
        if (set.name == name)
            return &set;
    return nullptr;
}
}
