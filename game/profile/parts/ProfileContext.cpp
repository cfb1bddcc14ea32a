/*
 * Pulls saved times that lie ahead of the clock back to the present, gathers save requests in
 * flags, and passes earnings and spending on to onTransaction.
 */
#include "game/profile/parts/ProfileContext.h"

namespace Tavrel
{
bool ProfileContext::ForgetFuture(int64_t& time, int64_t tolerance) const
{
    if (time <= now + tolerance)
        return false;
    time = now;
    return true;
}

bool ProfileContext::ForgetSteadyFuture(int64_t& time) const
{
    if (time <= SteadyNow())
        return false;
    time = SteadyNow();
    return true;
}

void ProfileContext::RequestSave(bool isForced)
{
    isSaveRequested = true;
    // Or-ed in, so a later unforced request doesn't cancel a forced one.
    isSaveForced |= isForced;
}

void ProfileContext::ReportEarned(std::string_view currency, int amount, EarnReason reason)
{
    onTransaction({currency, false, amount, NameOf(reason)});
}

void ProfileContext::ReportSpent(std::string_view currency, int amount, SpendReason reason)
{
    onTransaction({currency, true, amount, NameOf(reason)});
}
}
