/*
 * Stores an amount of energy and the time that the current refill counts from, and turns elapsed
 * time into units. Nothing ticks by itself: Get returns the stored amount, so Refill has to run
 * first for it to be current. Add leaves the clock alone, and Spend restarts it only when the
 * energy was full.
 */
#include "game/profile/parts/Energy.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void Energy::ListFields(ProfileFields<Energy>& fields)
{
    fields.Add("energy", &Energy::amount, Merge::Local);
    fields.Add("energy_time", &Energy::time, Merge::Local);
}

int Energy::GetMax() { return GetMetaTables()->energy.max; }

void Energy::Refill()
{
    const EnergyMeta& meta = GetMetaTables()->energy;
    const int64_t interval = int64_t(meta.refillMinutes) * 60;
    if (time == 0) // never set
        time = profile->SteadyNow();
    profile->ForgetSteadyFuture(time);
    if (IsFull() || interval <= 0)
        return;
    const int64_t intervals = (profile->SteadyNow() - time) / interval;
    if (intervals <= 0)
        return;
    // Moves on by whole intervals, so the rest counts towards the next refill: with 10 minutes per
    // refill and 25 gone by, two are granted and 5 minutes remain.
    time += intervals * interval;
    amount = int(std::clamp<int64_t>(Get() + intervals * meta.unitsPerRefill, 0, meta.max));
    profile->RequestSave();
}

void Energy::Add(int units, EarnReason reason)
{
    profile->ReportEarned("energy", units, reason);
    amount.Add(units);
}

void Energy::Spend(int units, SpendReason reason)
{
    // Refill doesn't advance the time while the energy is full. Without this, all the time spent
    // full would be paid out right after spending.
    if (IsFull())
        time = profile->SteadyNow(); // the refill begins here
    profile->ReportSpent("energy", units, reason);
    amount.Add(-units);
    profile->RequestSave();
}

int64_t Energy::SecondsUntilNext() const
{
    return (time ? time - profile->SteadyNow() : 0) + int64_t(GetMetaTables()->energy.refillMinutes) * 60;
}

int64_t Energy::SecondsUntilFull() const
{
    const int64_t next = SecondsUntilNext();
    if (IsFull() || next <= 0)
        return 0;
    const EnergyMeta& meta = GetMetaTables()->energy;
    // With a maximum of 10, 4 in stock and 2 per refill, (10 - 4 - 1) / 2 = 2 refills follow the
    // next one, three in all.
    const int refills = (meta.max - Get() - 1) / std::max(meta.unitsPerRefill, 1); // after the next one
    return next + int64_t(meta.refillMinutes) * 60 * refills;
}

void Energy::BeginPrestige()
{
    amount = 0;
    time = profile->SteadyNow();
}
}
