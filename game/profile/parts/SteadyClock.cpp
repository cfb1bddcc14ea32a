/*
 * Moves a saved time forward with the device's clock plus a lead, or by played seconds while that
 * sum is behind it.
 */
#include "game/profile/parts/SteadyClock.h"

#include "engine/core/Duration.h"

namespace Tavrel
{
namespace
{
constexpr int64_t Month = 30 * SecondsPerDay;
constexpr int64_t Latest = 1'000'000'000'000'000; // a damaged save can contain anything
}

void SteadyClock::ListFields(ProfileFields<SteadyClock>& fields)
{
    fields.Add("steady_time", &SteadyClock::time, Merge::Larger);
    fields.Add("steady_lead", &SteadyClock::lead, Merge::Larger);
    fields.Add("clock_correction", &SteadyClock::lastCorrection, Merge::Larger);
    if (!fields.IsReading())
        return;
    for (int64_t* value : {&time, &lead, &lastCorrection})
        *value = std::clamp<int64_t>(*value, 0, Latest);
}

void SteadyClock::Update(float seconds, int64_t now)
{
    lastCorrection = std::min(lastCorrection, now); // in the future: the clock was wrong then, and the month begins now
    const int64_t behind = time - (now + lead);
    played = behind > 0 ? played + seconds : 0;
    if (behind <= 0)
        time = now + lead;
    else if (behind > 2 * SecondsPerDay && now >= lastCorrection + Month)
    {
        // Now now + lead equals time, so the next update follows the device's clock again.
        lead += behind;
        lastCorrection = now;
    }
    // Whole seconds move over and the fraction waits: 1.2 adds 1 and keeps 0.2.
    time += int64_t(played);
    played -= float(int64_t(played));
}
}
