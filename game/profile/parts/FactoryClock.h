#pragma once

#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// The factory's time. It stands still while the device's clock is behind the latest time that the factory has seen, so
// turning the clock back neither takes what was produced nor produces the same hours twice. A clock that is more than a
// week behind was wrong before: the factory then follows it.
class FactoryClock
{
public:
    explicit FactoryClock(ProfileContext& profile) : profile(profile) {}
    void ListFields(ProfileFields<FactoryClock>& fields)
    {
        fields.Add("factory_time", &FactoryClock::latest, Merge::Larger);
    }

    int64_t Now() const { return IsFarAhead(latest) ? profile->Now() : std::max(latest, profile->Now()); }
    void Advance() { latest = Now(); }

    // Sets a time that was saved while the clock was wrong to now, and returns true.
    bool Fix(int64_t& time)
    {
        if (!IsFarAhead(time))
        {
            latest = std::max(latest, time);
            return false;
        }
        time = Now();
        return true;
    }

private:
    bool IsFarAhead(int64_t time) const { return time > profile->Now() + 7 * 24 * 3600; }

    Neighbour<ProfileContext> profile;
    int64_t latest = 0; // seconds since 1970
};
}
